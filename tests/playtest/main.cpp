// Plays scripts in the real game, without a window and faster than real time. See Usage.
#include "engine/storage/storage.h"
#include "tests/playtest/bench.h"
#include "tests/playtest/endless.h"
#include "tests/playtest/evenings.h"
#include "tests/playtest/hacks.h"
#include "tests/playtest/levels.h"
#include "tests/playtest/play.h"
#include "tests/playtest/pool.h"
#include "tests/playtest/sheet.h"
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <functional>
#include <unistd.h>

static const char* const Usage =
    "./playtest SCRIPT... [--shots DIR] [--seed N | --seeds 1..20] [--data DIR] [--device WxH] [--sound FILE.wav] [--frames TIMES] [--hitches]\n"
    "    Plays the game according to the scripts. A script with a comment '# seeds 1..20' is played once with each seed.\n"
    "    Pictures go to build/shots/, unless --shots names another folder.\n"
    "    --sound records the sound until the script ends or restarts the game.\n"
    "    --frames says how long the frames are, in the words of the step `frames`, such as \"90 45\" or \"30 jitter 30\".\n"
    "    --hitches plays at a phone's frame rate, and lists the frames that take too long.\n"
    "./playtest --sheet NAME [--shots DIR]\n"
    "    Draws a template with its colliders and spawn points, a screen on three shapes of display, or a skeleton, into NAME.png.\n"
    "./playtest --levels [LEVEL...] [--upgraded] [--rule MODIFIER]... [--seed N | --seeds 1..20] [--frames TIMES]\n"
    "    Plays the levels like three players of different skill, and prints how hard each level is and what it pays. If levels\n"
    "    are named, it also lists their pieces of road with the hearts they cost and the moves they need.\n"
    "    --upgraded players own all upgrades. --rule changes a rule of all runs, for instance no_dash.\n"
    "./playtest --endings [--seed N | --seeds 1..20]\n"
    "    Prints how many hearts a player loses between the full progress bar and the gate of each level.\n"
    "./playtest --endless [WORLD...] [--seed N | --seeds 1..20]\n"
    "    Prints for each minute of an endless run how many pieces of road are new to it, and how many come again soon. If worlds are\n"
    "    named, such as endless-core, players run there at full difficulty instead, and it lists the pieces with the hearts they cost.\n"
    "./playtest --hacks TRIES\n"
    "    Lets people who have never seen a hack play each of them that often. Prints how many win, and how long it takes.\n"
    "./playtest --evenings HOURS [--seed N]\n"
    "    Plays like a new player for some hours. Prints what each run earns, what the player buys and meets, and how long it takes.\n";

static int Explain() {
    std::fputs(Usage, stdout);
    PrintLanguage();
    return 2;
}

static std::string NewFolder() {
    std::string folder = std::filesystem::temp_directory_path() / "bitsprint-XXXXXX";
    return mkdtemp(folder.data()) ? folder : "";
}

static bool PlayScripts(std::vector<PlayOptions> runs) {
    const bool ownData = runs[0].data.empty();            // is deleted afterwards
    if (ownData) for (auto& run : runs) run.data = NewFolder();
    int passed = 0, failed = 0;
    PlayAll(runs.size(), [&](size_t run) { return PlayScript(runs[run]); }, [&](size_t run, const char* problem) {
        (problem ? failed : passed)++;
        if (problem) std::printf("%s --seed %d %s\n", runs[run].script.c_str(), runs[run].seed, problem);
        if (ownData) std::filesystem::remove_all(runs[run].data);
    });
    std::printf("%d passed, %d failed\n", passed, failed);
    return failed == 0;
}

int main(int count, char** words) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);        // a fixed time zone, so that results don't depend on this computer's
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);             // or scripts would play on after Ctrl+C
    PlayOptions options;
    std::vector<std::string> scripts, rules;
    std::vector<int> seeds;                               // replace those that the scripts ask for
    std::function<bool()> tool;                           // runs instead of the scripts
    bool places = false, shaders = false, takesSeeds = false, upgraded = false;
    for (int i = 1; i < count; i++) {
        std::string word = words[i];
        auto next = [&] { return i + 1 < count ? words[++i] : ""; };
        if (word == "--shots") options.shots = next();
        else if (word == "--data") options.data = next();
        else if (word == "--sound") options.sound = next();
        else if (word == "--seed") seeds = {options.seed = std::atoi(next())};
        else if (word == "--seeds") { if (!ReadSeeds(next(), seeds) || seeds.empty()) return Explain(); options.seed = seeds[0]; }
        else if (word == "--device") options.device = next();
        else if (word == "--ads") options.ads = next();
        else if (word == "--service") { std::string name = next(); options.services[name] = next(); }
        else if (word == "--start") options.start = next();
        else if (word == "--developer") options.developer = true;
        else if (word == "--phone") options.phone = next();
        else if (word == "--frames") options.frames = next();
        else if (word == "--hitches") options.hitches = true;
        else if (word == "--clock") options.clock = std::atof(next());
        else if (word == "--line") options.line = std::atoi(next());
        else if (word == "--owned") options.owned = next();
        else if (word == "--let") { std::string name = next(), value = next(); options.names[name] = Evaluate({&value, 1}, {}); }
        else if (word == "--sheet") {
            const std::string sheet = next();
            if (sheet.empty()) return Explain();
            tool = [sheet, &options] { return DrawSheet(sheet, options.shots); };
        }
        else if (word == "--bench") tool = [&] { return Bench(scripts.empty() ? "" : scripts[0], places, shaders, options.seed); };
        else if (word == "--levels") {
            takesSeeds = true;
            tool = [&] {
                if (seeds.empty()) ReadSeeds("1..20", seeds);
                return MeasureLevels(scripts, seeds, upgraded, options.frames.empty() ? FrameTimes::Usual : options.frames, rules);
            };
        }
        else if (word == "--endings") {
            takesSeeds = true;
            tool = [&] {
                if (seeds.empty()) ReadSeeds("1..20", seeds);
                return MeasureEndings(seeds);
            };
        }
        else if (word == "--endless") {
            takesSeeds = true;
            tool = [&] {
                if (seeds.empty()) ReadSeeds("1..20", seeds);
                return scripts.empty() ? MeasureEndless(seeds) : MeasureWorlds(scripts, seeds);
            };
        }
        else if (word == "--upgraded") upgraded = true;
        else if (word == "--rule") rules.push_back(next());
        else if (word == "--test-levels") tool = TestLevels;
        else if (word == "--hacks") {
            const int tries = std::atoi(next());
            if (tries <= 0) return Explain();
            tool = [tries] { return MeasureHacks(tries); };
        }
        else if (word == "--test-hacks") tool = TestHacks;
        else if (word == "--evenings") {
            const double hours = std::atof(next());
            if (hours <= 0) return Explain();
            tool = [hours, &options] { return PlayEvenings(hours, options.seed); };
        }
        else if (word == "--allocations") places = true;
        else if (word == "--shaders") shaders = true;
        else if (word.starts_with("--")) return Explain();
        else scripts.push_back(word);
    }
    if (tool) {
        if (seeds.size() > 1 && !takesSeeds) { std::fputs("only scripts, --levels, --endings and --endless take several seeds\n", stderr); return 2; }
        const std::string folder = NewFolder();           // keeps the saved data of this computer's player out of it
        SetDataFolder(folder);
        const bool good = tool();
        std::filesystem::remove_all(folder);
        return !good;
    }
    if (scripts.empty()) return Explain();

    if (options.line > 0) {                               // this process continues a script after a restart or a kill
        options.script = scripts[0];
        return !PlayScript(options);
    }
    std::vector<PlayOptions> runs;
    for (auto& script : scripts) {
        options.script = script;
        for (int seed : seeds.empty() ? SeedsOf(script) : seeds) { options.seed = seed; runs.push_back(options); }
    }
    if (runs.size() > 1 && !options.data.empty()) { std::fputs("--data belongs to a single run\n", stderr); return 2; }
    return !PlayScripts(std::move(runs));
}
