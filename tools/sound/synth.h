// Turns small text scores into sound. A score is an effect (layers that sound once) or a song (patterns that loop).
#pragma once
#include "engine/base/curve.h"
#include <vector>

constexpr int SampleRate = 44100;
struct Stereo { float left = 0, right = 0; };
using Sound = std::vector<Stereo>;

ENUM(Wave, Sine, Triangle, Saw, Square, Noise)

// One voice of an instrument. Curves run over the seconds since the note began, in straight lines between their keys.
struct Layer {
    Wave wave = Wave::Sine;
    Curve volume = Curve({{0, 1}});
    Curve pitch;                                          // semitones above the note
    Curve cutoff;                                         // low-pass filter in Hz; none without keys
    float resonance = 0.2f;                               // 0 to 1
    float highPass = 0;                                   // Hz
    int voices = 1;                                       // played together, spread by `detune` semitones and from left to right
    float detune = 0.12f;
    float pulse = 0.5f;                                   // width of the square
    float drive = 0;                                      // soft distortion
    float vibrato = 0, vibratoSpeed = 5;                  // semitones, times a second
    float delay = 0;                                      // seconds after the note
    void Describe(Fields& f);
};

struct Instrument {
    std::vector<Layer> layers;
    float volume = 1, pan = 0;
    float release = 0.05f;                                // fade after the end of a note
    bool ring = false;                                    // sounds to the end of its volume curve, however short the note
    float echo = 0, reverb = 0;                           // how much goes into the song's echo and reverb
    float duck = 0;                                       // how much quieter it gets under the kick
    int octave = 0;
    void Describe(Fields& f);
};

// Adds a note to the sound, wrapping around its end when it loops.
void PlayNote(Sound& out, const Instrument& instrument, float semitone, float volume, double start, double length, bool loop);
Sound RenderScore(const Data& score, const Data* model, Loader& loader);   // model: the score that this one changes
std::vector<Sound> RenderTracks(const Data& song, Loader& loader);        // each one alone, as loud as in the song's mix before its peak is set
float Loudness(const Sound& sound, float above = 0);      // decibels of the frequencies above so many Hz; a phone's loudspeaker begins at about 500
