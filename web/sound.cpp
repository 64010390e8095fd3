// The browser mixes the game's sounds on a thread of its own, so that a long frame leaves no gap. It gets each voice in pieces that
// join: an effect as a whole, music some time ahead.
#include "web/sound.h"
#include "engine/sound/mixer.h"

// Defined in sound.js.
extern "C" {
int SoundRate(bool silent);                               // frames a second; 0 while nothing is heard
void BeginVoice(int voice);
void SetVolume(int voice, float gain);
void AddPiece(int voice, const float* samples, int frames, bool last);
double SecondsAhead(int voice);                           // until it has nothing more to play
void EndVoice(int voice);
}

namespace {
constexpr double Least = 1, Ahead = 3;                    // seconds of music: what it begins with, and what it gathers against the long frames of a loading scene
constexpr size_t LongestPiece = 2 * 2 * 48000, MusicPiece = 2 * 4800;   // samples

struct { uint32_t ticket = 0; float gain = 0; } played[64];
}

void PlayVoices() {
    const int rate = SoundRate(IsMixSilenced());
    if (!rate) return;
    static float samples[LongestPiece];
    int number = 0;
    for (Voice& voice : Voice::All()) {
        auto& [ticket, gain] = played[number];
        const int n = number++;
        const uint32_t now = voice.IsHeard() ? voice.ticket : 0;
        if (ticket && ticket != now) EndVoice(n);
        if (now && ticket != now) { BeginVoice(n); gain = -1; }
        ticket = now;
        if (!now) continue;
        if (gain != voice.Gain()) SetVolume(n, gain = voice.Gain());
        for (double ahead; (ahead = SecondsAhead(n)) < Ahead;) {
            const size_t wanted = voice.IsMusic() ? MusicPiece : LongestPiece, got = voice.Render({samples, wanted}, rate);
            if (got) AddPiece(n, samples, int(got / 2), got < wanted);
            if (got < wanted || ahead > Least) break;
        }
    }
}
