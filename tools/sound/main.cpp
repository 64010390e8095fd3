// soundbake FROM.score TO.wav|TO.ogg
#include "engine/sound/wave.h"
#include "tools/sound/pack.h"
#include "tools/sound/synth.h"
#include "tools/source.h"
#include <filesystem>
#include <optional>

int main(int count, char** words) {
    if (count != 3) { std::fprintf(stderr, "soundbake FROM.score TO.wav|TO.ogg\n"); return 2; }
    try {
        const std::filesystem::path from = words[1], to = words[2];
        SourceLoader loader;
        const Data score = ReadSource(from);
        std::optional<Data> model;
        if (auto* like = score.Find("like")) model = ReadSource(std::filesystem::path(from).replace_filename(like->text + ".score"));
        const Sound sound = RenderScore(score, model ? &*model : nullptr, loader);
        if (loader.faults) return 1;

        std::filesystem::remove(to);                      // a game that plays the old one now keeps it
        std::vector<int16_t> samples;
        if (to.extension() != ".ogg") for (auto& s : sound) for (float c : {s.left, s.right}) samples.push_back(int16_t(Clamp(c, -1.f, 1.f) * 32767));
        if (!(to.extension() == ".ogg" ? WritePacked(to, sound) : WriteWave(to, {SampleRate, samples}))) throw std::runtime_error(to.string() + " can't be written");
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
