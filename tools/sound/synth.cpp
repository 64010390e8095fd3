#include "tools/sound/synth.h"
#include <algorithm>
#include <cmath>
#include <iterator>

void Layer::Describe(Fields& f) {
    FIELDS(wave, volume, pitch, cutoff, resonance, highPass, voices, detune, pulse, drive, vibrato, vibratoSpeed, delay);
    f["voices"].Range(1, 9);
    f["resonance"].Range(0, 0.98f);
}
void Instrument::Describe(Fields& f) { FIELDS(layers, volume, pan, release, ring, echo, reverb, duck, octave); }

namespace {
float At(const Curve& curve, float time, float without = 0) {
    auto& keys = curve.Keys();
    if (keys.empty()) return without;
    if (time <= keys.front().time) return keys.front().value;
    for (size_t i = 1; i < keys.size(); i++)
        if (time < keys[i].time) return Lerp(keys[i - 1].value, keys[i].value, (time - keys[i - 1].time) / (keys[i].time - keys[i - 1].time));
    return keys.back().value;
}

float LastKey(const Curve& curve) { return curve.Empty() ? 0 : curve.Keys().back().time; }

// Takes the edge off a jump in the wave, so that high notes don't whistle.
float Smooth(double phase, double step) {
    if (phase < step) { double t = phase / step; return float(t + t - t * t - 1); }
    if (phase > 1 - step) { double t = (phase - 1) / step; return float(t * t + t + t + 1); }
    return 0;
}

struct Oscillator {
    double phase = 0;
    uint32_t noise = 12345;
    float Next(const Layer& l, double frequency) {
        double step = std::min(frequency / SampleRate, 0.45);
        phase += step;
        phase -= std::floor(phase);
        switch (l.wave) {
            case Wave::Sine: return std::sin(float(phase) * 2 * Pi);
            case Wave::Triangle: return float(4 * std::abs(phase - 0.5) - 1);
            case Wave::Saw: return float(2 * phase - 1) - Smooth(phase, step);
            case Wave::Square: {
                double other = phase + 1 - l.pulse;
                other -= std::floor(other);
                return (phase < l.pulse ? 1.f : -1.f) + 1 - 2 * l.pulse + Smooth(phase, step) - Smooth(other, step);
            }
            case Wave::Noise: noise = noise * 1664525 + 1013904223; return float(int32_t(noise)) / 2147483648.f;
        }
        return 0;
    }
};

struct Filter {                                           // a state variable filter with two poles
    float low = 0, band = 0;
    float LowPass(float in, float cutoff, float resonance) {
        float f = 2 * std::sin(Pi * std::min(cutoff, SampleRate * 0.22f) / SampleRate), damp = 2 * (1 - resonance);
        for (int i = 0; i < 2; i++) {                     // twice, so that it stays stable high up
            low += f / 2 * band;
            float high = in - low - damp * band;
            band += f / 2 * high;
        }
        return low;
    }
    float HighPass(float in, float share) {               // one pole, and right up to the top
        const float step = (in - low) * share, under = low + step;
        low = under + step;
        return in - under;
    }
    static float HighPassShare(float cutoff) {
        const float g = std::tan(Pi * std::min(cutoff, SampleRate * 0.45f) / SampleRate);
        return g / (1 + g);
    }
};
}

void PlayNote(Sound& out, const Instrument& instrument, float semitone, float volume, double start, double length, bool loop) {
    for (const Layer& l : instrument.layers) {
        double sounding = instrument.ring ? LastKey(l.volume) : length + instrument.release;
        auto from = int64_t((start + l.delay) * SampleRate), count = int64_t(sounding * SampleRate);
        const float highPass = Filter::HighPassShare(l.highPass), offMiddle = Filter::HighPassShare(25);
        for (int v = 0; v < l.voices; v++) {
            float spread = l.voices == 1 ? 0 : 2 * float(v) / float(l.voices - 1) - 1;
            float pan = Clamp(instrument.pan + spread * 0.6f * float(l.voices > 1), -1.f, 1.f);
            float left = std::sqrt((1 - pan) / 2), right = std::sqrt((1 + pan) / 2), each = volume * instrument.volume / std::sqrt(float(l.voices));
            Oscillator oscillator;
            oscillator.phase = l.voices == 1 ? 0 : 0.37 * v;
            oscillator.noise += uint32_t(v * 7919 + from * 2654435761);   // no two strokes of a drum are the same
            Filter low, high, rest;
            double frequency = 0;
            float cutoff = 0, gain = 0;
            for (int64_t i = 0; i < count; i++) {
                float t = float(i) / SampleRate;
                if (i % 16 == 0) {                        // the curves move slowly
                    float bend = At(l.pitch, t) + spread * l.detune + l.vibrato * std::sin(2 * Pi * l.vibratoSpeed * t);
                    frequency = 440 * std::exp2((semitone + bend) / 12);
                    cutoff = At(l.cutoff, t);
                    gain = At(l.volume, t);
                    if (!instrument.ring && t > length) gain *= 1 - (t - float(length)) / instrument.release;
                }
                float s = oscillator.Next(l, frequency);
                if (cutoff > 0) s = low.LowPass(s, cutoff, l.resonance);
                if (l.highPass > 0) s = high.HighPass(s, highPass);
                if (l.drive > 0) s = rest.HighPass(std::tanh(s * (1 + l.drive * 6)) / std::tanh(1 + l.drive * 6), offMiddle);   // centres uneven waves
                s *= gain * each;
                auto at = size_t(from + i);
                if (at >= out.size()) { if (!loop) break; at %= out.size(); }
                out[at].left += s * left;
                out[at].right += s * right;
            }
        }
    }
}

// ---- effects and songs ----

namespace {
struct Effect {
    Instrument sound;
    float note = 0;                                       // semitones above A4
    float length = 0.5f;
    float peak = 0.8f;
    void Describe(Fields& f) { FIELDS(sound, note, length, peak); }
};

struct Track {                                            // one instrument and what it plays, a pattern a bar
    Instrument instrument;
    std::vector<std::string> patterns;                    // "1 . 5 - 8+10": steps of a bar, as steps of the scale above the bar's chord; "-" holds a note, also into the next bar
    std::vector<int> bars;                                // the pattern of each bar, from 1; 0 is silence; repeated to the end
    bool drum = false;                                    // x and X instead of notes
    bool kick = false;                                    // the other tracks duck under a kick
    bool close = false;                                   // its notes stay within the octave above the song's root, so that chords move little
    bool tune = false;                                    // its steps stand above the song's root, whatever the chord: for a melody
    void Describe(Fields& f) { FIELDS(instrument, patterns, bars, drum, kick, close, tune); }
};

struct Song {
    float bpm = 120;
    int bars = 8;
    int steps = 16;                                       // in a bar of four beats
    float swing = 0;                                      // how late every second step comes, in steps
    float root = -24;                                     // semitones above A4
    std::vector<int> scale{0, 2, 3, 5, 7, 8, 10};
    std::vector<int> chords{0};                           // for each bar, the step of the scale it stands on
    float echoBeats = 0.75f, echoFeedback = 0.4f;
    float peak = 0.75f;
    std::string like;                                     // another score: this one only holds what differs
    bool drums = true, tunes = true;                      // when off, these tracks are left out
    std::vector<Track> tracks;
    void Describe(Fields& f) { FIELDS(bpm, bars, steps, swing, root, scale, chords, echoBeats, echoFeedback, peak, like, drums, tunes, tracks); }
};

std::vector<std::string> Words(const std::string& text) {
    std::vector<std::string> words(1);
    for (char c : text) {
        if (c != ' ' && c != '|') words.back() += c;
        else if (!words.back().empty()) words.emplace_back();
    }
    if (words.back().empty()) words.pop_back();
    return words;
}

float Note(const Song& song, int chord, int degree) {     // degree 1 is the chord's own note
    int step = chord + degree - (degree > 0), size = int(song.scale.size());
    int octave = step >= 0 ? step / size : -((size - 1 - step) / size);
    return song.root + float(song.scale[size_t(step - octave * size)] + 12 * octave);
}

Stereo operator*(Stereo s, float gain) { return {s.left * gain, s.right * gain}; }

void Add(Sound& to, const Sound& from, float amount) {
    for (size_t i = 0; i < to.size(); i++) {
        Stereo s = from[i] * amount;
        to[i].left += s.left;
        to[i].right += s.right;
    }
}

// Echo and reverb run twice over the loop, so that the end still sounds at its start.
Sound Echo(const Sound& dry, size_t distance, float feedback) {
    Sound wet(dry.size());
    for (size_t i = 0; i < dry.size() * 2; i++) {
        size_t at = i % dry.size(), before = (at + dry.size() - distance) % dry.size();
        wet[at] = {(dry[before].right + wet[before].right) * feedback, (dry[before].left + wet[before].left) * feedback};   // from side to side
    }
    return wet;
}

Sound Reverb(const Sound& dry, bool loop) {
    constexpr int Combs[] = {1557, 1617, 1491, 1422, 1277, 1356}, Passes[] = {225, 556, 441};
    Sound wet(dry.size());
    for (int side = 0; side < 2; side++) {
        auto channel = [&](Stereo& s) -> float& { return side ? s.right : s.left; };
        const size_t before = loop ? dry.size() : 0;
        std::vector<float> sum(before + dry.size());
        for (int size : Combs) {
            std::vector<float> line(size_t(size + side * 23));
            float damped = 0;
            for (size_t i = 0, at = 0; i < sum.size(); i++, at = (at + 1) % line.size()) {
                Stereo in = dry[i % dry.size()];
                damped = Lerp(line[at], damped, 0.3f);
                sum[i] += line[at];
                line[at] = channel(in) + damped * 0.86f;
            }
        }
        for (int size : Passes) {
            std::vector<float> line(size_t(size + side * 23));
            for (size_t i = 0, at = 0; i < sum.size(); i++, at = (at + 1) % line.size()) {
                float old = line[at];
                line[at] = sum[i] + old * 0.5f;
                sum[i] = old - sum[i] * 0.5f;
            }
        }
        for (size_t i = 0; i < wet.size(); i++) channel(wet[i]) = sum[before + i] * 0.12f;
    }
    return wet;
}

void Finish(Sound& sound, float peak) {                   // evens out the loudest moments, then sets the level
    float loudest = 1e-6f;
    for (auto& s : sound) loudest = std::max({loudest, std::abs(s.left), std::abs(s.right)});
    for (auto& s : sound) for (float* c : {&s.left, &s.right}) *c = std::tanh(*c / loudest * 1.5f) / std::tanh(1.5f) * peak;
}

Sound RenderEffect(const Effect& e) {
    const float after = std::max(0.02f, e.sound.reverb);  // seconds in which the reverb falls silent: it neither begins nor ends with a click
    Sound out(size_t((e.length + after) * SampleRate));
    PlayNote(out, e.sound, e.note, 1, 0, e.length, false);
    if (e.sound.reverb > 0) Add(out, Reverb(out, false), e.sound.reverb);
    const auto begin = size_t(SampleRate / 1000), end = size_t(after * SampleRate);
    for (size_t i = 0; i < out.size(); i++) out[i] = out[i] * std::min({1.f, float(i) / float(begin), float(out.size() - 1 - i) / float(end)});
    Finish(out, e.peak);
    return out;
}

void PlayTrack(const Song& song, const Track& track, Sound& out, std::vector<double>& kicks) {
    std::vector<std::string> steps;                       // of the whole song
    for (int bar = 0; bar < song.bars && !track.bars.empty(); bar++) {
        const int pattern = track.bars[size_t(bar) % track.bars.size()];
        if (pattern >= 1 && pattern <= int(track.patterns.size())) std::ranges::copy(Words(track.patterns[size_t(pattern - 1)]), std::back_inserter(steps));
        steps.resize(size_t((bar + 1) * song.steps), ".");
    }

    const double step = 240.0 / song.bpm / song.steps;
    for (size_t i = 0; i < steps.size(); i++) {
        const std::string& notes = steps[i];
        if (notes == "." || notes == "-") continue;
        size_t end = i + 1;
        while (end < steps.size() && steps[end] == "-") end++;
        const double start = (double(i) + (i % 2 ? song.swing : 0)) * step, length = double(end - i) * step * 0.95;
        if (track.kick) kicks.push_back(start);
        const float octaves = float(track.instrument.octave * 12);
        if (track.drum) {
            PlayNote(out, track.instrument, octaves, notes == "X" ? 1 : 0.6f, start, length, true);
            continue;
        }
        const size_t bar = i / size_t(song.steps);
        const int chord = track.tune || song.chords.empty() ? 0 : song.chords[bar % song.chords.size()];
        const size_t beat = size_t(std::max(song.steps / 4, 1)), after = i % beat;
        const float touch = track.tune || after == 0 ? 1 : after * 2 == beat ? 0.9f : 0.78f;   // an accompaniment stresses the beat
        for (size_t from = 0; from < notes.size();) {     // 1+3+5 sounds together
            const size_t plus = std::min(notes.find('+', from), notes.size());
            float note = Note(song, chord, std::atoi(notes.substr(from, plus - from).c_str()));
            if (track.close) note -= 12 * std::floor((note - song.root) / 12);
            PlayNote(out, track.instrument, note + octaves, touch, start, length, true);
            from = plus + 1;
        }
    }
}

std::vector<Sound> PlayTracks(const Song& song) {
    const auto length = size_t(song.bars * 240.0 / song.bpm * SampleRate);
    std::vector<double> kicks;
    std::vector<Sound> played;
    for (auto& track : song.tracks) {
        Sound& out = played.emplace_back(length);
        if ((song.drums || !track.drum) && (song.tunes || !track.tune)) PlayTrack(song, track, out, kicks);
    }
    std::vector<float> under(length);                     // 1 right at a kick, 0 a quarter second later
    for (double kick : kicks)
        for (size_t i = 0, n = size_t(0.25 * SampleRate); i < n; i++) {
            float& u = under[(size_t(kick * SampleRate) + i) % length];
            u = std::max(u, 1 - float(i) / float(n));
        }
    for (size_t t = 0; t < played.size(); t++)
        for (size_t i = 0; i < length; i++) played[t][i] = played[t][i] * (1 - song.tracks[t].instrument.duck * under[i]);
    return played;
}

Sound RenderSong(const Song& song) {
    const std::vector<Sound> played = PlayTracks(song);
    Sound out(played.empty() ? 0 : played[0].size()), echo = out, reverb = out;
    for (size_t t = 0; t < played.size(); t++) {
        Add(out, played[t], 1);
        Add(echo, played[t], song.tracks[t].instrument.echo);
        Add(reverb, played[t], song.tracks[t].instrument.reverb);
    }
    Add(out, Echo(echo, size_t(song.echoBeats * 60 / song.bpm * SampleRate), song.echoFeedback), 1);
    Add(out, Reverb(reverb, true), 1);
    Finish(out, song.peak);
    return out;
}
}

Sound RenderScore(const Data& score, const Data* model, Loader& loader) {
    if (score.Find("tracks") || model) {
        Song song;
        if (model) LoadRecord(&song, TypeInfoOf<Song>(), *model, loader);
        LoadRecord(&song, TypeInfoOf<Song>(), score, loader);
        for (auto& track : song.tracks)
            for (auto& pattern : track.patterns)
                if (int(Words(pattern).size()) != song.steps) loader.Complain(score, "expected " + std::to_string(song.steps) + " steps in \"" + pattern + "\"");
        return RenderSong(song);
    }
    Effect effect;
    LoadRecord(&effect, TypeInfoOf<Effect>(), score, loader);
    return RenderEffect(effect);
}

std::vector<Sound> RenderTracks(const Data& score, Loader& loader) {
    Song song;
    LoadRecord(&song, TypeInfoOf<Song>(), score, loader);
    return PlayTracks(song);
}

float Loudness(const Sound& sound, float above) {
    const float share = Filter::HighPassShare(above);
    Filter first[2], second[2];
    double sum = 1e-9;
    for (auto& s : sound)
        for (int side = 0; side < 2; side++) {
            const float heard = second[side].HighPass(first[side].HighPass(side ? s.right : s.left, share), share);
            sum += heard * heard;
        }
    return float(10 * std::log10(sum / double(std::max<size_t>(sound.size(), 1))));
}
