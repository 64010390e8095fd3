// Mixes all playing sounds. The audio device calls it on its own thread: neither that nor the main thread ever waits for the other.
#pragma once
#include "engine/sound/unpacker.h"
#include "engine/sound/wave.h"
#include <atomic>
#include <span>

class AudioClip;

// One playing sound. The game starts a silent voice and may end it; the mixer marks it silent again.
class Voice {
public:
    struct Values {
        float gain = 1, speed = 1;
        bool loop = false;
    };
    static Voice* Start(const AudioClip& clip, const Values& values);   // nullptr when too many play already
    void Change(const Values& values);
    void End(bool heard);                                 // false: stops at once, without a fade-out
    uint32_t ticket = 0;                                  // a new number for each sound; the mixer doesn't use it

    void AddTo(std::span<float> out, int rate);           // only the mixer's thread calls this and what follows

    // For a system that mixes by itself, as browsers do: what each voice plays next, at full volume.
    static std::span<Voice> All();
    bool IsHeard() const { return _state == Sounds; }
    const AudioClip& Clip() const { return *_clip; }
    float Gain() const { return _wantedGain; }
    float Speed() const { return _speed; }
    bool Loops() const { return _loop; }
    size_t Render(std::span<float> out, int rate);        // returns how many samples it wrote: fewer at the end of the sound
private:
    struct Frame { float left = 0, right = 0; };
    Frame Read();
    Frame Next(double step);
    enum State { Silent, Sounds, Ends };
    std::atomic<State> _state = Silent;                   // says which thread may use the fields below
    std::atomic<float> _wantedGain = 0, _speed = 1;
    std::atomic<bool> _loop = false;

    const AudioClip* _clip = nullptr;                     // clips live as long as the process
    std::unique_ptr<Unpacker> _unpacker;                  // only packed clips have one
    std::span<const int16_t> _ahead;
    Frame _last, _next;                                   // the output is interpolated between these two
    double _between = 1;
    float _gain = 0;                                      // changes gradually, or it would click
    bool _over = false;
};

// Writes the next frames, left and right in turn, none louder than 1.
void Mix(std::span<float> out, int rate);
void SilenceMix(bool silent);                             // fades out, then pauses all voices
bool IsMixSilenced();
