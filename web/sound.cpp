// The browser mixes the game's sounds on a thread of its own, so that a long frame leaves no gap. It has unpacked the effects itself,
// if it can. Everything else it gets in pieces that join, music some time ahead.
#include "web/sound.h"
#include "engine/sound/mixer.h"
#include "engine/sound/sound.h"
#include "engine/sound/unpacker.h"
#include <emscripten.h>
#include <string>

// Defined in sound.js.
extern "C" {
int SoundRate(bool silent);                               // frames a second; 0 while nothing is heard
void BeginVoice(int voice);
void SetVolume(int voice, float gain);
void SetSpeed(int voice, float speed);
void PlayEffect(int voice, const AudioClip* clip, bool loops);
void AddPiece(int voice, const float* left, const float* right, int frames, bool last);
double SecondsAhead(int voice);                           // until it has nothing more to play
void EndVoice(int voice);
}

namespace {
constexpr float Muted = -80;                              // decibels: the master's level while the player has switched sound off
constexpr double Least = 0.3, Ahead = 3;                  // seconds of music: what it begins with, and what it gathers against the long frames of a loading scene
constexpr size_t Piece = 4800;                            // frames

struct { uint32_t ticket = 0; float gain = 0, speed = 0; } played[64];

// Returns whether there is more to come.
bool GivePiece(int number, Voice& voice, int rate) {
    static float samples[2 * Piece], sides[2][Piece];
    const size_t got = voice.Render(samples, rate) / 2;
    for (size_t i = 0; i < 2 * got; i++) sides[i % 2][i / 2] = samples[i];
    if (got) AddPiece(number, sides[0], sides[1], int(got), got < Piece);
    return got == Piece;
}
}

// Called when the browser has unpacked it. Returns the name by which PlayEffect calls it.
extern "C" EMSCRIPTEN_KEEPALIVE const AudioClip* TakeEffect(const char* name, int frames) {
    AudioClip* clip = Assets::Find<AudioClip>(name);
    clip->frames = frames;
    return clip;
}

// Called when the page has made a new AudioContext: every voice begins again there.
extern "C" EMSCRIPTEN_KEEPALIVE void RenewVoices() { for (auto& voice : played) voice.ticket = 0; }

// Called when it has come. If it were read from its file, the frame in which a run begins would copy it.
extern "C" EMSCRIPTEN_KEEPALIVE void TakeMusic(const char* name, const char* packed, int size) {
    const std::string_view file(packed, size_t(size));
    const Unpacker music(file);
    if (!music.Good()) return;
    AudioClip* clip = Assets::Find<AudioClip>(name);
    clip->packed = file;
    clip->rate = music.Rate();
    clip->frames = music.Frames();
}

void PlayVoices() {
    const int rate = SoundRate(IsMixSilenced() || AudioMixer::Level("Master") <= Muted);   // the phone needn't play silence
    if (!rate) return;
    int number = 0;
    for (Voice& voice : Voice::All()) {
        auto& [ticket, gain, speed] = played[number];
        const int n = number++;
        const uint32_t now = voice.IsHeard() ? voice.ticket : 0;
        const bool begins = now && ticket != now;
        if (ticket && ticket != now) EndVoice(n);
        ticket = now;
        if (!now) continue;
        if (begins) { BeginVoice(n); gain = speed = -1; }
        if (gain != voice.Gain()) SetVolume(n, gain = voice.Gain());
        if (const AudioClip& clip = voice.Clip(); !clip.samples && clip.packed.empty()) {   // the browser has it
            if (begins) PlayEffect(n, &clip, voice.Loops());
            if (speed != voice.Speed()) SetSpeed(n, speed = voice.Speed());
        } else for (double ahead; (ahead = SecondsAhead(n)) < Ahead && GivePiece(n, voice, rate) && ahead <= Least;) {}
    }
}
