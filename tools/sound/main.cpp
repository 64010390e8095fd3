// soundbake FROM.score TO.wav
#include "tools/sound/synth.h"
#include <cstdio>
#include <fstream>
#include <sstream>

namespace {
struct ScoreLoader : Loader {
    int faults = 0;
    Thing* Inner(std::string_view, const Kind&) override { return nullptr; }
    Thing* Asset(const Data&, const Kind&) override { return nullptr; }
    void Complain(const Data& at, const std::string& what) override { faults++; std::fprintf(stderr, "%s: %s\n", at.Place().c_str(), what.c_str()); }
};

template <class T> void Put(std::ostream& out, T value) { out.write(reinterpret_cast<const char*>(&value), sizeof value); }

void WriteWave(const char* path, const Sound& sound) {
    std::ofstream out(path, std::ios::binary);
    auto bytes = uint32_t(sound.size() * 4);
    out << "RIFF"; Put(out, bytes + 36); out << "WAVEfmt ";
    Put(out, 16); Put(out, int16_t(1)); Put(out, int16_t(2)); Put(out, SampleRate); Put(out, SampleRate * 4); Put(out, int16_t(4)); Put(out, int16_t(16));
    out << "data"; Put(out, bytes);
    std::vector<int16_t> samples;
    for (auto& s : sound) for (float c : {s.left, s.right}) samples.push_back(int16_t(Clamp(c, -1.f, 1.f) * 32767));
    out.write(reinterpret_cast<const char*>(samples.data()), long(bytes));
}
}

int main(int count, char** words) {
    if (count != 3) { std::fprintf(stderr, "soundbake FROM.score TO.wav\n"); return 2; }
    std::stringstream text;
    text << std::ifstream(words[1]).rdbuf();
    try {
        ScoreLoader loader;
        Sound sound = RenderScore(ParseData(text.str(), words[1]), loader);
        if (loader.faults) return 1;
        WriteWave(words[2], sound);
    } catch (const std::exception& e) { std::fprintf(stderr, "%s\n", e.what()); return 1; }
}
