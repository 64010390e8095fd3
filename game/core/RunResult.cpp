/*
 * Lists the saved fields and derives the result of quitting after a level from a copy, leaving the
 * original unchanged.
 */
#include "game/core/RunResult.h"

void RunResult::Describe(Fields& f) { FIELDS(coins, gems, baseCoins, mode, reports, distance, runTime, levelsCompleted, modifierImpact, modifiersUsed); }

RunResult RunResult::LeftAfterLevel() const {
    RunResult run = *this;
    run.end = RunEnd::Quit;
    run.reason = "quit";
    run.runIsOver = true;
    run.distance = 0;
    return run;
}
