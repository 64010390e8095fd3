// Fills the pools that a run uses before the player moves, so that nothing has to be created while he runs.
#pragma once
#include "engine/scene/assets.h"

class LevelConfigSO;

struct PoolStock {
    Ref<Template> prefab;
    int count = 2;                                        // the most that are visible at once, see PoolManager::GetPeakUsage
    void Describe(Fields& f);
};

// Adds the templates of the level's segments and background to `known`, which lists additional ones and other counts.
std::vector<PoolStock> StockOf(const LevelConfigSO& level, std::vector<PoolStock> known);
Routine FillPools(std::vector<PoolStock> stock);          // creates a few objects per frame
