// One sound effect, and how loud and high it is played.
#pragma once
#include "engine/sound/sound.h"

class SoundEventSO : public Asset {
public:
    std::string id;                                       // by default its own name
    Ref<AudioClip> clip;                                  // by default the one that is called like the id
    float defaultVolume = 1, defaultPitch = 1;
    std::vector<float> melody;                            // in semitones: each repetition soon after the last one plays the next note
    int melodyLoop = 1;                                   // how many of its last notes are repeated from then on
    float melodyPause = 0.5f;                             // seconds after which the melody starts over
    float vary = 0;                                       // in semitones: the pitch of each playback varies by up to this much
    void OnValidate() override;
    void Describe(Fields& f);
};

class SoundLibrarySO : public Asset {
public:
    std::vector<Ref<SoundEventSO>> sounds;
    SoundEventSO* GetEvent(const std::string& id) const;  // the first of that id, or nullptr
    void Describe(Fields& f);
};
