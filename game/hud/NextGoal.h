// What the player can reach next, after a run that is over.
#pragma once
#include "engine/base/describe.h"
#include <string>

struct RunResult;

ENUM(GoalKind, None, NewRecord, Gate, Record, EggReady, Hatch)

struct NextGoal {
    GoalKind kind = GoalKind::None;
    float metres = 0;                                     // what is still missing for Gate, Record and Hatch

    static NextGoal After(const RunResult& run);
    std::string Text() const;
    bool IsEgg() const { return kind == GoalKind::EggReady || kind == GoalKind::Hatch; }
};
