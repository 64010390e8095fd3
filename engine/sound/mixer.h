// Adds up what sounds. The device asks for it on a thread of its own: neither that one nor the game ever waits for the other.
#pragma once
#include "engine/sound/unpacker.h"
#include "engine/sound/wave.h"
#include <atomic>
#include <span>

class AudioClip;

// One sound on its way. The game starts a silent voice and may end it; the mixer makes it silent again.
class Voice {
public:
    struct Values {
        float gain = 1, speed = 1;
        bool loop = false;
    };
    static Voice* Start(const AudioClip& clip, const Values& values);   // nullptr when too many sound already
    void Change(const Values& values);
    void End(bool heard);                                 // not heard: nobody mixes it to its end
    uint32_t ticket = 0;                                  // another one for each sound; the game's own

    void AddTo(std::span<float> out, int rate);           // on the mixer's thread, as all below
private:
    struct Frame { float left = 0, right = 0; };
    Frame Read();
    enum State { Silent, Sounds, Ends };
    std::atomic<State> _state = Silent;                   // hands the fields below from one thread to the other
    std::atomic<float> _wantedGain = 0, _speed = 1;
    std::atomic<bool> _loop = false;

    const AudioClip* _clip = nullptr;                     // clips live as long as the process
    std::unique_ptr<Unpacker> _unpacker;                  // of packed clips
    std::span<const int16_t> _ahead;
    Frame _last, _next;                                   // what is heard lies between them
    double _between = 1;
    float _gain = 0;                                      // glides, so that a change doesn't click
    bool _over = false;
};

// The next frames, left and right in turn, none louder than 1.
void Mix(std::span<float> out, int rate);
void SilenceMix(bool silent);                             // fades out, then everything stands still
