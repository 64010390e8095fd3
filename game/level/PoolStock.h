// What a run takes out of its pools waits there before the player moves, so that nothing is made while he runs.
#pragma once
#include "engine/scene/assets.h"

class LevelConfigSO;

struct PoolStock {
    Ref<Template> prefab;
    int count = 2;                                        // as many as are seen at once: PoolManager::GetPeakUsage tells
    void Describe(Fields& f);
};

// Whatever the level's segments and background are made of comes by itself; `known` says of what else there is some, or more than usual.
std::vector<PoolStock> StockOf(const LevelConfigSO& level, std::vector<PoolStock> known);
Routine FillPools(std::vector<PoolStock> stock);          // a little in every frame
