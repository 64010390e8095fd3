// Runs all tests, or those whose file or name contains one of the given words. Each starts in an empty world, on a screen of the usual size.
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/analytics/FirebaseAnalyticsProvider.h"
#include "tests/test.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <vector>

static TestCase* firstCase = nullptr;
static int failures = 0;
static std::string logged;                                // by the present test, and expected by nobody

TestCase::TestCase(const char* file, const char* name, void (*run)()) : file(file), name(name), run(run), next(firstCase) { firstCase = this; }

void CheckFailed(const char* file, int line, const std::string& what) {
    failures++;
    std::printf("%s:%d: %s\n", file, line, what.c_str());
}

static bool Hear(LogKind kind, const std::string& message) {
    failures += kind != LogKind::Info;
    logged += message + "\n";
    return true;
}

int main(int count, char** words) {
    std::vector<TestCase*> cases;
    for (TestCase* t = firstCase; t; t = t->next) {
        bool wanted = count == 1;
        for (int i = 1; i < count; i++) wanted |= std::strstr(t->file, words[i]) || std::strstr(t->name, words[i]);
        if (wanted) cases.push_back(t);
    }
    if (cases.empty()) {
        std::printf("no test has that in its file or name\n");
        return 1;
    }
    std::reverse(cases.begin(), cases.end());
    std::stable_sort(cases.begin(), cases.end(), [](auto* a, auto* b) { return std::strcmp(a->file, b->file) < 0; });   // however they were linked

    // Everything that the tests write lies in a folder of this run's own, as another may be under way.
    std::string folder = std::filesystem::temp_directory_path() / "bitsprint-tests-XXXXXX";
    if (!mkdtemp(folder.data())) { std::perror(folder.c_str()); return 1; }
    setenv("TMPDIR", folder.c_str(), 1);
    setenv("LP_NUM_THREADS", "0", 0);                     // the threads of Mesa's software rasteriser sometimes write to freed memory

#ifdef __EMSCRIPTEN__                                     // there are no threads
    TextStore::isSlow = false;
    FirebaseAnalyticsProvider::CreateBackend = [] { return nullptr; };
#endif

    int passed = 0, failed = 0;
    for (TestCase* t : cases) {
        int before = failures;
        logged.clear();
        SetLogListener(Hear);
        SetDataFolder(folder);
        Input::Release();                                 // no test feels what the one before it touched, or how long its frames took
        for (int i = 0; i < 60; i++) RunFrame(1 / 64., false);
        if (!Guard(t->name, [&] { t->run(); })) failures++;
        World::Clear();
        WriteLateLog();
        SetLogListener(nullptr);
        App::Resize(1920, 1080);
        Time::timeScale = 1;
        Time::fixedDeltaTime = 0.02f;
        if (failures == before) passed++;
        else { failed++; std::printf("%sFAILED: %s\n", logged.c_str(), t->name); }
    }
    FinishWriting();
    std::filesystem::remove_all(folder);
    std::printf("%d passed, %d failed\n", passed, failed);
    return failed != 0;
}
