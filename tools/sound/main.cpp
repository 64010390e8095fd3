// soundbake FROM.score TO.wav|TO.ogg
// soundbake SONG.score: prints how loud each track is, and how loud on a phone
#include "engine/sound/wave.h"
#include "tools/sound/pack.h"
#include "tools/sound/synth.h"
#include "tools/source.h"
#include <filesystem>
#include <optional>

static int Measure(const Data& song) {
    const Data* tracks = song.Find("tracks");
    if (!tracks) throw DataError(song.Place() + ": expected a song with tracks");
    SourceLoader loader;
    const auto played = RenderTracks(song, loader);
    for (size_t i = 0; i < played.size(); i++) std::printf("%s: %.0f dB, on a phone %.0f dB\n", tracks->items[i].second.Place().c_str(), Loudness(played[i]), Loudness(played[i], 500));
    return loader.faults > 0;
}

int main(int count, char** words) {
    if (count != 2 && count != 3) { std::fprintf(stderr, "soundbake FROM.score [TO.wav|TO.ogg]\n"); return 2; }
    try {
        if (count == 2) return Measure(ReadSource(words[1]));
        const std::filesystem::path from = words[1], to = words[2];
        SourceLoader loader;
        const Data score = ReadSource(from);
        std::optional<Data> model;
        if (auto* like = score.Find("like")) model = ReadSource(std::filesystem::path(from).replace_filename(like->text + ".score"));
        const Sound sound = RenderScore(score, model ? &*model : nullptr, loader);
        if (loader.faults) return 1;

        std::filesystem::remove(to);                      // a running game keeps the old file
        bool isWritten = false;
        if (to.extension() == ".ogg") isWritten = WritePacked(to, sound);
        else {
            std::vector<int16_t> samples;
            for (auto& s : sound) for (float c : {s.left, s.right}) samples.push_back(int16_t(Clamp(c, -1.f, 1.f) * 32767));
            isWritten = WriteWave(to, {SampleRate, samples});
        }
        if (!isWritten) throw std::runtime_error(to.string() + " can't be written");
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
