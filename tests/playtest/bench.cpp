#include "tests/playtest/bench.h"
#include "engine/base/random.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/DeviceQuality.h"
#include "game/core/calls.h"
#include "game/exploits/ExploitManager.h"
#include "game/game.h"
#include "game/level/LevelInfoSO.h"
#include "game/microgames/MicroGameManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ContinueScreenArgs.h"
#include "game/run/GameplayManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ScreenNames.h"
#include "game/uifx/MatrixTransitionController.h"
#include "tests/playtest/allocations.h"
#include "tests/playtest/card.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/frames.h"
#include "tests/playtest/pool.h"
#include "tests/playtest/runner.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
constexpr double LongestWait = 30;                        // seconds to wait for the menu
constexpr int LongestStart = 60 * 60, WarmUp = 20 * 60, Measured = 60 * 60;   // frames
constexpr int BetweenPaintings = 5 * 60;                  // frames: only a few are painted, as that takes long
constexpr float PlayedBeforeStop = 10;                    // seconds
const AppOptions Phone{.width = 2400, .height = 1080, .window = false};
constexpr struct { int tier; const char* name; } Tiers[] = {{DeviceQuality::HIGH, "strong"}, {DeviceQuality::MEDIUM, "usual"}, {DeviceQuality::LOW, "weak"}};
constexpr struct { const char *name, *level; } Worlds[] = {{"run, city", "boot-sector"}, {"run, vault", "firewall"}, {"run, core", "core"}};
constexpr struct { const char *name, *screen; } Menus[] = {
    {"menu at rest", ScreenNames::MainMenu}, {"mode choice", ScreenNames::GameMode}, {"level choice", ScreenNames::LevelSelect}, {"cards", ScreenNames::ExploitInventory},
    {"runners", ScreenNames::Customization}, {"store", ScreenNames::Store}};

// What a run stands still for. `hold` is called in each frame, so that it lasts.
const struct { const char* name; void (*hold)(GameplayManager& run); } Stops[] = {
    {"pause", [](GameplayManager& run) { run.PauseGame(); }},
    {"hack", [](GameplayManager&) { if (auto& hacks = *MicroGameManager::Instance; hacks.CanLaunch()) hacks.TryLaunchRandom(nullptr); }},
    {"revive offer", [](GameplayManager& run) {
        if (run.State == GameplayState::Continue) return;
        run.SetState(GameplayState::Continue);
        run.ShowScreen(ScreenNames::Continue, ContinueScreenArgs{.CountdownTime = 3600, .LivesLost = 3, .MaxLives = 3});
    }}};

double Now(clockid_t clock) {
    timespec t;
    clock_gettime(clock, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

double SecondsSinceProcessStart() {                       // accurate to 0.01 s
    char text[1024] = {};
    std::FILE* file = std::fopen("/proc/self/stat", "r");
    if (file) { std::ignore = std::fread(text, 1, sizeof text - 1, file); std::fclose(file); }
    const char* field = std::strrchr(text, ')');          // the end of the second field; the start time is field 22
    for (int i = 2; i < 22 && field; i++) field = std::strchr(field + 1, ' ');
    return Now(CLOCK_BOOTTIME) - (field ? std::atof(field) : 0) / double(sysconf(_SC_CLK_TCK));
}
}

// What a player waits for, in seconds since the process started.
struct Start { double firstPicture, menu, work; };        // work: processor time of all cores

static bool PlayStart(Start& start) {
    SetUpGame(App::FindAssets());
    if (!App::Open(Phone)) return false;
    StartGame();
    for (double last = 0, now = Now(CLOCK_MONOTONIC), end = now + LongestWait; now < end; last = std::exchange(now, Now(CLOCK_MONOTONIC))) {
        RunFrame(last ? now - last : 0);
        glFinish();
        usleep(useconds_t(std::max(0., now + FrameTime - Now(CLOCK_MONOTONIC)) * 1e6));   // at a display's frame rate, as waiting isn't work
        if (PlayerManager::Instance && !TutorialLevelLauncher::IsTutorialCompleted()) TutorialLevelLauncher::MarkTutorialCompleted();   // or the tutorial starts
        if (!start.firstPicture) start.firstPicture = SecondsSinceProcessStart();
        Card::rasterise = false;                          // the work of a graphics card doesn't count either
        bool covered = MatrixTransitionController::Instance && MatrixTransitionController::Instance->IsActive();
        if (World::SceneName() != "MainMenu" || covered) continue;
        start.menu = SecondsSinceProcessStart();
        start.work = Now(CLOCK_PROCESS_CPUTIME_ID);
        return true;
    }
    std::puts("the menu never came");
    return false;
}

// The results of the measured minute, which is played in a process of its own.
struct Minute {
    double times[Measured];                               // the game's own work in each frame, in ms
    int64_t allocations, worstAllocations, framesThatAllocate;
    int drawCalls;
    double pictures, memory;                              // peak values in MB
};

// `step` plays the game and isn't measured. It returns false when the run can't continue.
template <class Step> static bool MeasureWork(Minute& minute, bool places, Step step) {
    for (int frame = -WarmUp; frame < Measured; frame++) {
        if (!step()) { std::printf("it ended after %d frames\n", frame); return false; }
        if (frame >= 0 && places) Allocations::Trace(true);
        if (frame == 0) Card::drawCalls = 0;
        int64_t before = Allocations::count;
        double start = ThreadTime() - Card::time;
        RunFrame(FrameTime);
        Allocations::Trace(false);
        double time = ThreadTime() - Card::time - start;
        if (frame < 0) continue;
        int64_t made = Allocations::count - before;
        minute.times[frame] = time * 1000;
        minute.allocations += made;
        minute.framesThatAllocate += made > 0;
        minute.worstAllocations = std::max(minute.worstAllocations, made);
    }
    rusage use;
    getrusage(RUSAGE_SELF, &use);
    minute.memory = double(use.ru_maxrss) / 1024;
    minute.pictures = double(Card::mostPictures) / (1 << 20);
    minute.drawCalls = Card::drawCalls;
    if (places) Allocations::PrintPlaces(10);
    return true;
}

// What the graphics card has to do per frame, on a phone of one tier.
struct Painting {
    double screens, operations;                           // painted pixels and shader operations, both divided by the number of pixels of the screen
    double time;                                          // median in ms, painted in software on one core
};

template <class Step> static bool MeasurePainting(Painting& painting, bool shaders, Step step) {
    std::vector<double> times;
    Card::SumUp();                                        // discards what the start has painted
    Card::painted.clear();
    for (int frame = -WarmUp; frame < Measured; frame++) {
        if (!step()) { std::printf("it ended after %d frames\n", frame); return false; }
        Card::rasterise = frame >= 0 && frame % BetweenPaintings == 0;
        double start = ThreadTime();
        RunFrame(FrameTime);
        if (!Card::rasterise) continue;
        Card::SumUp();
        times.push_back((ThreadTime() - start) * 1000);
    }
    std::ranges::sort(times);
    painting.time = times[times.size() / 2];
    const double pixels = double(times.size()) * Phone.width * Phone.height;
    std::vector<std::pair<std::string, Card::Painted>> all(Card::painted.begin(), Card::painted.end());
    std::ranges::sort(all, [](auto& a, auto& b) { return a.second.operations > b.second.operations; });
    for (auto& [shader, p] : all) {
        painting.screens += double(p.pixels) / pixels;
        painting.operations += double(p.operations) / pixels;
        if (shaders) std::printf("%8.3f screens %7.1f operations  %s\n", double(p.pixels) / pixels, double(p.operations) / pixels, shader.c_str());
    }
    if (painting.operations == 0) {
        std::puts("the shader operations can't be counted: expected the code of each shader in the graphics driver's log, found none");
        return false;
    }
    return true;
}

static void SetUpPainting(int tier) {
    DeviceQuality::SetTier(tier);
    setenv("LP_NUM_THREADS", "0", 1);                     // the driver paints on this thread, so that its time can be measured
    Card::CountPixels();
}

template <class Measure> static bool RestInMenu(const char* screen, Measure measure) {
    Random::SeedEverything(1);
    SetUpGame(App::FindAssets());
    if (!App::Open(Phone)) return false;
    StartGameIn("MainMenu");
    RunFrame(FrameTime);
    PlayerManager::Instance->Exploits().LoadFromPlayerData({"rocket", "coin_printer", "superhero"}, ExploitManager::DefaultSlotCount);
    if (screen != std::string_view(ScreenNames::MainMenu)) ShowScreen(screen);
    Card::rasterise = false;
    Allocations::FindDriver();
    return measure([] { return World::SceneName() == "MainMenu"; });
}

template <class Measure> static bool PlayMinute(int seed, const char* level, void (*hold)(GameplayManager&), Measure measure) {
    Random::SeedEverything(seed);
    SetUpGame(App::FindAssets());
    if (!App::Open(Phone)) return false;
    StartGameIn("Gameplay");
    auto& content = GameManager::Content();
    for (int i = 0; i < content.LevelCount(); i++)
        if (content.GetLevelByIndex(i)->Id() == level) PlayerManager::Instance->SetSelectedLevel(i);
    PlayerManager::Instance->SelectedGameMode = GameMode::Endless;   // a level would end within the minute
    PlayerManager::Instance->SetLevelStars(0, 3);         // beginners get easier segments
    PlayerManager::Instance->UnlockPet("Bit");            // the pet is measured, too
    PlayerManager::Instance->SelectPet("Bit");

    auto& run = GameplayManager::Instance;
    auto wait = [&](auto until) { for (int i = 0; i < LongestStart && !until(); i++) RunFrame(FrameTime); return until(); };
    if (!wait([&] { return run && run->State != GameplayState::None; })) { std::puts("no run began"); return false; }
    Card::rasterise = false;
    Allocations::FindDriver();
    if (!wait([&] { return run && run->State == GameplayState::Playing; })) { std::puts("the run never came to play"); return false; }

    Finger finger;
    Runner runner;
    return measure([&] {
        const bool stops = hold && run && run->RunTime > PlayedBeforeStop;
        if (stops) hold(*run); else runner.Step(finger, FrameTime);
        finger.Step(FrameTime);
        return run && run->State != GameplayState::GameOver;
    });
}

// Each process has a data folder of its own, and so starts as a new player.
template <class Play> static bool InProcessOfItsOwn(const char* player, Play play) {
    std::fflush(nullptr);
    pid_t id = fork();
    if (id == 0) {
        SetDataFolder(DataFolder() + "/" + player);
        std::exit(!play());
    }
    int status = 0;
    waitpid(id, &status, 0);
    return status == 0;
}

// Each minute is played twice, and the smaller time of each frame counts. That removes most delays caused by other programs.
static void Report(const char* what, Minute& best, const Minute& again, const Painting (&paintings)[std::size(Tiers)]) {
    for (int i = 0; i < Measured; i++) best.times[i] = std::min(best.times[i], again.times[i]);
    std::sort(best.times, best.times + Measured);
    std::printf("%-14s %.2f ms a frame median, %.2f ms at the 99th percentile, %.2f ms worst (the game's own work)\n", what,
        best.times[Measured / 2], best.times[Measured * 99 / 100], best.times[Measured - 1]);
    std::printf("  allocations  %.2f a frame, %ld worst, in %ld of %d frames\n", double(best.allocations) / Measured,
        long(best.worstAllocations), long(best.framesThatAllocate), Measured);
    std::printf("  draw calls   %.1f a frame\n", double(best.drawCalls) / Measured);
    for (size_t t = 0; t < std::size(Tiers); t++) {
        const Painting& p = paintings[t];
        std::printf("  %-12s paints %.1f screens of pixels, %.0f operations for each pixel of the screen, %.0f ms on one core\n",
            (std::string(Tiers[t].name) + " phone").c_str(), p.screens, p.operations, p.time);
    }
    std::printf("  memory       %.0f MB of pictures at their peak; %.0f MB in all, with this computer's graphics driver\n", best.pictures, best.memory);
}

bool Bench(const std::string& part, bool places, bool shaders, int seed) {
    struct Scene { Minute runs[2]; Painting paintings[std::size(Tiers)]; };
    struct Found { Start start; Scene worlds[std::size(Worlds)], stops[std::size(Stops)], menus[std::size(Menus)]; };
    Found& found = SharedResults<Found>(1)[0];
    if (!InProcessOfItsOwn("start", [&] { return PlayStart(found.start); })) return false;
    std::printf("start          %.2f s until the first picture, %.2f s until the menu, %.2f s of work\n", found.start.firstPicture, found.start.menu, found.start.work);

    auto look = [&](const std::string& name, Scene& scene, auto play) {
        if (name.find(part) == name.npos) return true;
        for (int i : {0, 1}) {
            auto measure = [&](auto step) { return MeasureWork(scene.runs[i], places && i == 0, step); };
            if (!InProcessOfItsOwn((name + std::to_string(i)).c_str(), [&] { return play(measure); })) return false;
        }
        for (size_t t = 0; t < std::size(Tiers); t++) {
            if (shaders) std::printf("%s, %s phone\n", name.c_str(), Tiers[t].name);
            auto measure = [&](auto step) { return MeasurePainting(scene.paintings[t], shaders, step); };
            if (!InProcessOfItsOwn((name + Tiers[t].name).c_str(), [&] { SetUpPainting(Tiers[t].tier); return play(measure); })) return false;
        }
        Report(name.c_str(), scene.runs[0], scene.runs[1], scene.paintings);
        return true;
    };
    for (size_t w = 0; w < std::size(Worlds); w++)
        if (!look(Worlds[w].name, found.worlds[w], [&](auto measure) { return PlayMinute(seed, Worlds[w].level, nullptr, measure); })) return false;
    for (size_t s = 0; s < std::size(Stops); s++)
        if (!look(Stops[s].name, found.stops[s], [&](auto measure) { return PlayMinute(seed, Worlds[0].level, Stops[s].hold, measure); })) return false;
    for (size_t m = 0; m < std::size(Menus); m++)
        if (!look(Menus[m].name, found.menus[m], [&](auto measure) { return RestInMenu(Menus[m].screen, measure); })) return false;
    return true;
}
