// What is counted in each mode: achievements ask for it, and the mode selection shows it.
#pragma once
#include "engine/base/describe.h"

ENUM(AchievementStat, TotalRuns, TotalWins, TotalCoinsEarned, TotalDistance, BestDistance, TotalPlayTime, UniqueLevelsCompleted, BestCoinsInRun,
     MaxChaosLevel, ModifiersDiscovered)
