// soundbake FROM.score TO.wav
#include "tools/sound/synth.h"
#include "tools/source.h"
#include <filesystem>
#include <fstream>
#include <optional>

namespace {
template <class T> void Put(std::ostream& out, T value) { out.write(reinterpret_cast<const char*>(&value), sizeof value); }

void WriteWave(const char* path, const Sound& sound) {
    std::filesystem::remove(path);                        // a game that plays the old one now keeps it
    std::ofstream out(path, std::ios::binary);
    auto bytes = uint32_t(sound.size() * 4);
    out << "RIFF";
    Put(out, bytes + 36);
    out << "WAVEfmt ";
    Put(out, 16);                                         // the length of what follows, up to "data"
    for (int v : {1, 2}) Put(out, int16_t(v));            // whole numbers, in two channels
    for (int v : {SampleRate, SampleRate * 4}) Put(out, v);   // frames and bytes a second
    for (int v : {4, 16}) Put(out, int16_t(v));           // bytes a frame, bits a sample
    out << "data";
    Put(out, bytes);
    std::vector<int16_t> samples;
    for (auto& s : sound) for (float c : {s.left, s.right}) samples.push_back(int16_t(Clamp(c, -1.f, 1.f) * 32767));
    out.write(reinterpret_cast<const char*>(samples.data()), long(bytes));
    if (!out.flush()) throw std::runtime_error(std::string(path) + " can't be written");
}
}

int main(int count, char** words) {
    if (count != 3) { std::fprintf(stderr, "soundbake FROM.score TO.wav\n"); return 2; }
    try {
        SourceLoader loader;
        const Data score = ReadSource(words[1]);
        std::optional<Data> model;
        if (auto* like = score.Find("like")) model = ReadSource(std::filesystem::path(words[1]).replace_filename(like->text + ".score"));
        Sound sound = RenderScore(score, model ? &*model : nullptr, loader);
        if (loader.faults) return 1;
        WriteWave(words[2], sound);
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
