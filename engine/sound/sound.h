// Sound: clips, the sources that play them, and the groups that set how loud they are.
// The game's clock decides whether a source still plays, so a run is the same without an audio device.
#pragma once
#include "engine/scene/assets.h"
#include <span>

class Voice;

// A sound in memory. Baked from assets/sound/NAME.score and found by its name.
class AudioClip final : public Asset {
public:
    bool Read();                                          // its file, unless that is still on its way. True once it can be played
    float Length() const { return float(frames) / float(rate); }
    int rate = 44100, frames = 0;
    std::shared_ptr<const int16_t[]> samples;             // left, right, left, right ...
    std::string_view packed;                              // of music, instead of samples: unpacked while it plays
};

// Levels in decibels; a sound goes through its group and then the master.
struct AudioMixer {
    static void SetLevel(const std::string& group, float decibels);
    static float Level(const std::string& group);         // 0 for a group that was never set
};

class AudioSource final : public Component {
public:
    Ref<AudioClip> clip;
    float volume = 1;                                     // half of it sounds half as loud
    float pitch = 1;                                      // 0 or less: the slowest. Both may change while it plays
    bool loop = false, playOnStart = false;
    std::string group;                                    // "SFX", "Music"; empty: straight to the master

    void Play();
    void Stop();
    bool IsPlaying() const;
    double Began() const { return _began; }               // on the real clock; -1 after a stop

    void OnEnable() override;
    void Update() override;
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    bool _awaits = false;                                 // the clip
    bool OurVoice() const;                                // false once the voice plays another sound
    Voice* _voice = nullptr;
    uint32_t _ticket = 0;                                 // tells our sound from a later one on the same voice
    double _began = -1, _end = -1;                        // the end of a sound that doesn't loop
};

void StartSound();                                        // opens the device; without one the game is silent and otherwise the same
void StopSound();
void SetSoundPaused(bool paused);                         // while the app is in the background or an ad plays
void RecordSound(std::span<float> out, int rate);         // without a device: the samples it would play next
