// One piece of music.
#pragma once
#include "engine/sound/sound.h"

ENUM(TransitionMode, Immediate, Fade, Crossfade, OnBeat)

class MusicTrackSO : public Asset {
public:
    std::string id;
    Ref<AudioClip> clip;
    bool loop = true;
    float defaultVolume = 1;
    Ref<AudioClip> introClip;                             // plays until StartBeat is called

    // Authored, but not used yet.
    std::vector<std::string> tags;
    std::vector<Ref<AudioClip>> variations;
    bool useVariations = false, avoidImmediateRepeat = true, useLoopRegion = false;
    float loopStart = 0, loopEnd = 0, defaultPitch = 1;
    std::string outputMixerGroup;
    float fadeInTime = 0.5f, fadeOutTime = 0.5f;
    TransitionMode transitionMode = TransitionMode::Fade;
    float duckSfxBy = 0, duckAttack = 0.05f, duckRelease = 0.25f, bpm = 0;
    int beatsPerBar = 4;
    std::string mixerSnapshot;
    float snapshotBlendTime = 0.25f;
    void Describe(Fields& f);
};

class MusicLibrarySO : public Asset {
public:
    std::vector<Ref<MusicTrackSO>> tracks;
    MusicTrackSO* GetTrack(const std::string& id) const;  // the first of that id, or nullptr
    void Describe(Fields& f);
};
