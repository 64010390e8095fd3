#include "tests/playtest/bench.h"
#include "engine/base/random.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "game/game.h"
#include "game/run/GameplayManager.h"
#include "tests/playtest/allocations.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/runner.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <dlfcn.h>
#include <sys/resource.h>
#include <unistd.h>

namespace {
constexpr int LongestStart = 60 * 60, WarmUp = 20 * 60, Measured = 60 * 60;   // frames
bool rasterise = true;
int drawCalls = 0;

double Now(clockid_t clock) {
    timespec t;
    clock_gettime(clock, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

double SecondsSinceProcessStart() {                       // exact to a hundredth
    char text[1024] = {};
    std::FILE* file = std::fopen("/proc/self/stat", "r");
    if (file) { std::ignore = std::fread(text, 1, sizeof text - 1, file); std::fclose(file); }
    const char* field = std::strrchr(text, ')');          // the end of the second field; the start is the 22nd
    for (int i = 2; i < 22 && field; i++) field = std::strchr(field + 1, ' ');
    return Now(CLOCK_BOOTTIME) - (field ? std::atof(field) : 0) / double(sysconf(_SC_CLK_TCK));
}
}

// The graphics card's work is counted or left out. These stand before the library's own.
#define STAND_BEFORE(NAME, PARAMETERS, ARGUMENTS, CALLS) extern "C" void NAME PARAMETERS { \
    static auto real = reinterpret_cast<decltype(&NAME)>(dlsym(RTLD_NEXT, #NAME)); \
    drawCalls += CALLS; \
    if (rasterise) real ARGUMENTS; }
STAND_BEFORE(glDrawElements, (GLenum mode, GLsizei count, GLenum type, const void* indices), (mode, count, type, indices), 1)
STAND_BEFORE(glDrawArrays, (GLenum mode, GLint first, GLsizei count), (mode, first, count), 1)
STAND_BEFORE(glClear, (GLbitfield mask), (mask), 0)
#undef STAND_BEFORE

bool Bench(bool places) {
    Random::SeedEverything(1);
    SetUpGame(App::FindAssets());
    if (!App::Open({.window = false})) return false;
    StartGame();

    auto& run = GameplayManager::Instance;
    auto wait = [&](auto until) { for (int i = 0; i < LongestStart && !until(); i++) RunFrame(1 / 60.); return until(); };
    if (!wait([&] { return run && run->State != GameplayState::None; })) { std::puts("no run began"); return false; }
    double firstFrame = SecondsSinceProcessStart(), firstFrameWork = Now(CLOCK_PROCESS_CPUTIME_ID);
    rasterise = false;
    Allocations::FindDriver();
    if (!wait([&] { return run && run->State == GameplayState::Playing; })) { std::puts("the run never came to play"); return false; }

    Finger finger;
    Runner runner;
    std::vector<double> times;
    times.reserve(Measured);
    int64_t allocations = 0, worstAllocations = 0, framesThatAllocate = 0;
    for (int frame = -WarmUp; frame < Measured; frame++) {
        runner.Step(finger);
        finger.Step();
        if (frame >= 0 && places) Allocations::Trace(true);
        if (frame == 0) drawCalls = 0;
        int64_t before = Allocations::count;
        double start = Now(CLOCK_THREAD_CPUTIME_ID);
        RunFrame(1 / 60.);
        Allocations::Trace(false);
        double time = Now(CLOCK_THREAD_CPUTIME_ID) - start;
        if (frame < 0) continue;
        int64_t made = Allocations::count - before;
        times.push_back(time * 1000);
        allocations += made;
        framesThatAllocate += made > 0;
        worstAllocations = std::max(worstAllocations, made);
        if (!run || run->State == GameplayState::GameOver) { std::printf("the run ended after %d frames\n", frame); return false; }
    }

    std::sort(times.begin(), times.end());
    rusage use;
    getrusage(RUSAGE_SELF, &use);
    std::printf("frame          %.2f ms median, %.2f ms at the 99th percentile, %.2f ms worst (the game's own work)\n",
        times[times.size() / 2], times[times.size() * 99 / 100], times.back());
    std::printf("allocations    %.2f a frame, %ld worst, in %ld of %d frames\n", double(allocations) / Measured, long(worstAllocations), long(framesThatAllocate), Measured);
    std::printf("draw calls     %.1f a frame\n", double(drawCalls) / Measured);
    std::printf("memory         %.0f MB at its peak\n", double(use.ru_maxrss) / 1024);
    std::printf("first frame    %.2f s after the process began, %.2f s of work\n", firstFrame, firstFrameWork);
    if (places) Allocations::PrintPlaces(10);
    return true;
}
