// One sound effect, and how loud and high it is played.
#pragma once
#include "engine/sound/sound.h"

class SoundEventSO : public Asset {
public:
    std::string id;
    Ref<AudioClip> clip;
    float defaultVolume = 1, defaultPitch = 1;
    std::vector<float> melody;                            // in semitones: played again soon, it goes on along these
    float melodyPause = 0.5f;                             // seconds after which it begins anew
    float vary = 0;                                       // in semitones: each time it is up to so much higher or lower
    void Describe(Fields& f);
};

class SoundLibrarySO : public Asset {
public:
    std::vector<Ref<SoundEventSO>> sounds;
    SoundEventSO* GetEvent(const std::string& id) const;  // the first of that id, or nullptr
    void Describe(Fields& f);
};
