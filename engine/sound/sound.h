// Sound: clips, the sources that play them, and the groups that set how loud they are.
// The game's clock decides whether a source still plays, so a run is the same without an audio device.
#pragma once
#include "engine/scene/assets.h"
#include <span>

class Voice;

// A sound in memory. Baked from assets/sound/NAME.score and found by its name.
class AudioClip final : public Asset {
public:
    bool Read();                                          // reads its file, unless that is still on its way. Returns true once it can be played
    float Length() const { return float(frames) / float(rate); }
    int rate = 44100, frames = 0;
    std::shared_ptr<const int16_t[]> samples;             // left, right, left, right ...
    std::string_view packed;                              // only music has this, instead of samples. It is unpacked while it plays
};

// Levels in decibels; a sound goes through its group and then the master.
struct AudioMixer {
    static void SetLevel(const std::string& group, float decibels);
    static float Level(const std::string& group);         // 0 for a group that was never set
};

class AudioSource final : public Component {
public:
    Ref<AudioClip> clip;
    float volume = 1;                                     // half the value sounds half as loud
    float pitch = 1;                                      // 0 or less: the slowest. Both may change while it plays
    bool loop = false, playOnStart = false;
    std::string group;                                    // "SFX" or "Music". Without a group, it goes straight to the master

    void Play();
    void Stop();
    bool IsPlaying() const;
    double Began() const { return _began; }               // a time of the real clock; -1 after a stop

    void OnEnable() override;
    void Update() override;
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    bool _awaits = false;                                 // true while its clip isn't there yet
    bool OurVoice() const;                                // false once the voice plays another sound
    Voice* _voice = nullptr;
    uint32_t _ticket = 0;                                 // tells our sound from a later one on the same voice
    double _began = -1, _end = -1;                        // _end: when a sound that doesn't loop will be over
};

void StartSound();                                        // opens the device; without one the game is silent and otherwise the same
void StopSound();
void SetSoundPaused(bool paused);                         // while the app is in the background or an ad plays
void RecordSound(std::span<float> out, int rate);         // fills `out` with the samples that would be heard next. Only without a device
