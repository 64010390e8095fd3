// How a level or a run ended: collected before the run is cleaned up, and passed to IRun::OnResult. Payouts, stars, statistics and
// analytics need nothing else.
#pragma once
#include "game/core/GameplayState.h"
#include "game/core/LevelRunStarContext.h"
#include <algorithm>
#include <optional>
#include <string>

ENUM(RunEnd, GameOver, Quit, LevelComplete)

struct RunResult {
    static constexpr float FirstRecord = 100;             // metres that a run needs to be celebrated as a record

    RunEnd end = RunEnd::GameOver;
    std::string reason;                                   // "no_lives", "collapse_caught", "quit", "completed" or what killed the player
    bool runIsOver = true;                                // otherwise the next level follows
    bool reports = true;                                  // statistics and analytics count only runs that report
    GameMode mode = GameMode::LevelRun;

    // ---- the level ----
    std::string levelName;
    LevelRunStarContext level;
    float distance = 0;                                   // metres since the level's scoring began
    std::optional<int> metresToGate;                      // what was still missing. Empty if the gate was reached, or there is none
    float recordBefore = 0;                               // metres of the player's longest endless run until now. 0 if there is none, or this is no such run

    // ---- the whole run, this level included ----
    std::string runId;
    int gems = 0;
    int score = 0, baseCoins = 0, coins = 0;              // `coins` includes the global bonus: they are paid out
    float runTime = 0;
    int levelsCompleted = 0;
    int modifierImpact = 0, modifiersUsed = 0;            // both belong to the gameplay modifiers
    int livesLost = 0, segmentsSpawned = 0, hardStreak = 0, breathers = 0;

    bool IsRecord() const { return mode == GameMode::Endless && distance > std::max(recordBefore, FirstRecord); }
    RunResult LeftAfterLevel() const;                     // the result if the player leaves the run now. This level's distance was already counted
    void Describe(Fields& f);                             // names what is saved of a run that goes on
};
