#include "tools/sound/synth.h"
#include <algorithm>
#include <cmath>

void Layer::Describe(Fields& f) {
    FIELDS(wave, volume, pitch, cutoff, resonance, highPass, voices, detune, pulse, drive, vibrato, vibratoSpeed, delay);
    f["voices"].Range(1, 9);
    f["resonance"].Range(0, 0.98f);
}
void Instrument::Describe(Fields& f) { FIELDS(layers, volume, pan, release, ring, echo, room, duck, octave); }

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

struct Filter {                                           // state variable, two poles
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
    float HighPass(float in, float cutoff) {
        low += 2 * Pi * cutoff / SampleRate * (in - low);
        return in - low;
    }
};
}

void PlayNote(Sound& out, const Instrument& instrument, float semitone, float volume, double start, double length, bool loop) {
    for (const Layer& l : instrument.layers) {
        double sounding = instrument.ring ? LastKey(l.volume) : length + instrument.release;
        auto from = int64_t((start + l.delay) * SampleRate), count = int64_t(sounding * SampleRate);
        for (int v = 0; v < l.voices; v++) {
            float spread = l.voices == 1 ? 0 : 2 * float(v) / float(l.voices - 1) - 1;
            float pan = Clamp(instrument.pan + spread * 0.6f * float(l.voices > 1), -1.f, 1.f);
            float left = std::sqrt((1 - pan) / 2), right = std::sqrt((1 + pan) / 2), each = volume * instrument.volume / std::sqrt(float(l.voices));
            Oscillator oscillator;
            oscillator.phase = l.voices == 1 ? 0 : 0.37 * v;
            oscillator.noise += uint32_t(v * 7919);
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
                if (l.highPass > 0) s = high.HighPass(s, l.highPass);
                if (l.drive > 0) s = rest.HighPass(std::tanh(s * (1 + l.drive * 6)) / std::tanh(1 + l.drive * 6), 25);   // an uneven wave would come to lie off the middle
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
    std::vector<std::string> patterns;                    // "1 . 5 - 8+10": steps of a bar, as steps of the scale above the bar's chord
    std::vector<int> bars;                                // the pattern of each bar, from 1; 0 is silence; repeated to the end
    bool drum = false;                                    // x and X instead of notes
    bool kick = false;                                    // the others duck under it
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
    std::string like;                                     // another score, of which this one says only what differs
    bool drums = true;
    std::vector<Track> tracks;
    void Describe(Fields& f) { FIELDS(bpm, bars, steps, swing, root, scale, chords, echoBeats, echoFeedback, peak, like, drums, tracks); }
};

std::vector<std::string> Words(const std::string& text) {
    std::vector<std::string> words(1);
    for (char c : text) if (c != ' ' && c != '|') words.back() += c; else if (!words.back().empty()) words.emplace_back();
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

// Echo and room run twice over the loop, so that its start hears the end.
Sound Echo(const Sound& dry, size_t distance, float feedback) {
    Sound wet(dry.size());
    for (size_t i = 0; i < dry.size() * 2; i++) {
        size_t at = i % dry.size(), before = (at + dry.size() - distance) % dry.size();
        wet[at] = {(dry[before].right + wet[before].right) * feedback, (dry[before].left + wet[before].left) * feedback};   // from side to side
    }
    return wet;
}

Sound Room(const Sound& dry) {
    constexpr int Combs[] = {1557, 1617, 1491, 1422, 1277, 1356}, Passes[] = {225, 556, 441};
    Sound wet(dry.size());
    for (int side = 0; side < 2; side++) {
        auto channel = [&](Stereo& s) -> float& { return side ? s.right : s.left; };
        std::vector<float> sum(dry.size() * 2);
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
        for (size_t i = 0; i < wet.size(); i++) channel(wet[i]) = sum[i + dry.size()] * 0.12f;
    }
    return wet;
}

void Finish(Sound& sound, float peak) {                   // even out the loudest moments, then set the level
    float loudest = 1e-6f;
    for (auto& s : sound) loudest = std::max({loudest, std::abs(s.left), std::abs(s.right)});
    for (auto& s : sound) for (float* c : {&s.left, &s.right}) *c = std::tanh(*c / loudest * 1.5f) / std::tanh(1.5f) * peak;
}

Sound RenderEffect(const Effect& e) {
    Sound out(size_t(e.length * SampleRate));
    PlayNote(out, e.sound, e.note, 1, 0, e.length, false);
    if (e.sound.room > 0) Add(out, Room(out), e.sound.room);
    const size_t begin = SampleRate / 1000, end = SampleRate / 50;   // it neither begins nor ends with a click
    for (size_t i = 0; i < out.size(); i++) out[i] = out[i] * std::min({1.f, float(i) / float(begin), float(out.size() - 1 - i) / float(end)});
    Finish(out, e.peak);
    return out;
}

void PlayTrack(const Song& song, const Track& track, Sound& out, std::vector<double>& kicks) {
    double step = 240.0 / song.bpm / song.steps;
    for (int bar = 0; bar < song.bars && !track.bars.empty(); bar++) {
        int pattern = track.bars[size_t(bar) % track.bars.size()];
        if (pattern < 1 || pattern > int(track.patterns.size())) continue;
        auto words = Words(track.patterns[size_t(pattern - 1)]);
        int chord = track.tune || song.chords.empty() ? 0 : song.chords[size_t(bar) % song.chords.size()];
        for (size_t i = 0; i < words.size(); i++) {
            if (words[i] == "." || words[i] == "-") continue;
            size_t end = i + 1;
            while (end < words.size() && words[end] == "-") end++;
            double start = (bar * song.steps + double(i) + (i % 2 ? song.swing : 0)) * step, length = double(end - i) * step * 0.95;
            if (track.kick) kicks.push_back(start);
            float octaves = float(track.instrument.octave * 12);
            if (track.drum) {
                PlayNote(out, track.instrument, octaves, words[i] == "X" ? 1 : 0.6f, start, length, true);
                continue;
            }
            for (size_t from = 0; from < words[i].size();) {        // 1+3+5 sounds together
                size_t plus = std::min(words[i].find('+', from), words[i].size());
                int degree = std::atoi(words[i].substr(from, plus - from).c_str());
                float note = Note(song, chord, degree);
                if (track.close) note -= 12 * std::floor((note - song.root) / 12);
                PlayNote(out, track.instrument, note + octaves, 1, start, length, true);
                from = plus + 1;
            }
        }
    }
}

Sound RenderSong(const Song& song) {
    auto length = size_t(song.bars * 240.0 / song.bpm * SampleRate);
    Sound out(length), echo(length), room(length);
    std::vector<double> kicks;
    std::vector<Sound> played;
    for (auto& track : song.tracks) {
        Sound& out = played.emplace_back(length);
        if (song.drums || !track.drum) PlayTrack(song, track, out, kicks);
    }
    std::vector<float> under(length);                     // 1 right at a kick, 0 a quarter second later
    for (double kick : kicks)
        for (size_t i = 0, n = size_t(0.25 * SampleRate); i < n; i++) {
            float& u = under[(size_t(kick * SampleRate) + i) % length];
            u = std::max(u, 1 - float(i) / float(n));
        }
    for (size_t t = 0; t < played.size(); t++) {
        const Instrument& instrument = song.tracks[t].instrument;
        for (size_t i = 0; i < length; i++) played[t][i] = played[t][i] * (1 - instrument.duck * under[i]);
        Add(out, played[t], 1);
        Add(echo, played[t], instrument.echo);
        Add(room, played[t], instrument.room);
    }
    Add(out, Echo(echo, size_t(song.echoBeats * 60 / song.bpm * SampleRate), song.echoFeedback), 1);
    Add(out, Room(room), 1);
    Finish(out, song.peak);
    return out;
}
}

Sound RenderScore(const Data& score, const Data* model, Loader& loader) {
    if (score.Find("tracks") || model) {
        Song song;
        if (model) LoadRecord(&song, TypeInfoOf<Song>(), *model, loader);
        LoadRecord(&song, TypeInfoOf<Song>(), score, loader);
        return RenderSong(song);
    }
    Effect effect;
    LoadRecord(&effect, TypeInfoOf<Effect>(), score, loader);
    return RenderEffect(effect);
}
