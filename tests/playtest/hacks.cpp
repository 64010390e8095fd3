#include "tests/playtest/hacks.h"
#include "engine/base/random.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "engine/storage/storage.h"
#include "game/core/LocalizationManager.h"
#include "game/core/TimeManager.h"
#include "game/game.h"
#include "game/microgames/MicroGameManager.h"
#include "game/run/GameplayManager.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/firsttimer.h"
#include "tests/playtest/frames.h"
#include "tests/playtest/hacker.h"
#include "tests/playtest/pool.h"
#include <algorithm>
#include <cstdio>

namespace {
constexpr int TriesToTest = 40;
constexpr double FairShare = 0.85, ClearlyUnfair = 0.75;  // shares of the tries that are won; the test's few tries vary

struct Score { int won = 0; double seconds = 0; };        // the sums of all tries
struct Trial { const char* hack; SystemLanguage language; Score novice, regular; };

// `play` is called once per frame until the hack is over.
void PlayHack(const char* hack, int seed, Score& score, const std::function<void(Finger& finger)>& play) {
    Random::SeedEverything(seed);
    Finger finger;
    bool isOver = false;
    MicroGameManager::Instance->Launch(hack, [&](const IMicroGame& game) { isOver = true; score.won += game.Success(); });
    while (!isOver) {
        play(finger);
        finger.Step(FrameTime);
        RunFrame(FrameTime, false);
        score.seconds += FrameTime;
    }
    finger.Lift();
    for (; finger.Busy(); RunFrame(FrameTime, false)) finger.Step(FrameTime);
}

void RunTrial(Trial& trial, int tries) {
    StartGameIn("Gameplay");
    while (!GameplayManager::Instance || GameplayManager::Instance->State != GameplayState::Playing) RunFrame(FrameTime, false);
    LocalizationManager::Instance->SetLanguage(trial.language);
    TimeManager::Instance->PauseGame();                   // the run doesn't go on between the hacks
    for (int seed = 1; seed <= tries; seed++) {
        FirstTimer novice(seed);
        PlayHack(trial.hack, seed, trial.novice, [&](Finger& finger) {
            if (auto* game = MicroGameManager::Instance->Active(); !game->IsFinished()) novice.Step(*game, finger);
        });
        Hacker regular;
        PlayHack(trial.hack, seed, trial.regular, [&](Finger& finger) { regular.Step(finger, FrameTime); });
    }
    EndGame();
}

// Every hack in every language. One that crashes counts as lost.
std::span<const Trial> TryHacks(int tries) {
    SetUpGame(App::FindAssets());
    const auto languages = Assets::Find<LocalizationDatabaseSO>("texts")->GetAllLanguages();
    const auto trials = SharedResults<Trial>(BuiltInMicroGame::All.size() * languages.size());
    PlayAll(trials.size(), [&](size_t i) {
        trials[i] = {BuiltInMicroGame::All[i / languages.size()].id, languages[i % languages.size()], {}, {}};
        SetDataFolder(DataFolder() + "/" + std::to_string(i));
        RunTrial(trials[i], tries);
        return true;
    }, [&](size_t i, const char* problem) {
        if (!problem) return;
        std::printf("%s %s in %s\n", trials[i].hack, problem, EnumName(trials[i].language).c_str());
        trials[i].novice = {};
    });
    return trials;
}
}

bool MeasureHacks(int tries) {
    const auto trials = TryHacks(tries);
    std::puts("                              won in %          seconds until the run goes on\n"
              "                           first-timer  regular   first-timer  regular");
    for (auto& trial : trials) {
        auto percent = [&](const Score& score) { return 100. * score.won / tries; };
        std::printf("%-16s %-8s %11.0f %8.0f %13.1f %8.1f%s\n", trial.hack, EnumName(trial.language).c_str(), percent(trial.novice), percent(trial.regular),
            trial.novice.seconds / tries, trial.regular.seconds / tries, trial.novice.won < FairShare * tries ? "   unfair" : "");
    }
    return std::ranges::all_of(trials, [](auto& trial) { return trial.novice.won > 0; });
}

bool TestHacks() {
    int passed = 0, failed = 0;
    for (auto& trial : TryHacks(TriesToTest)) {
        const bool isFair = trial.novice.won >= ClearlyUnfair * TriesToTest;
        (isFair ? passed : failed)++;
        if (!isFair) std::printf("%s in %s: only %d of %d first-timers win\n", trial.hack, EnumName(trial.language).c_str(), trial.novice.won, TriesToTest);
    }
    std::printf("%d passed, %d failed\n", passed, failed);
    return passed > 0 && failed == 0;
}
