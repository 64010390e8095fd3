// How far ahead of the camera levels are built, and how far behind it they are taken down.
#pragma once
#include "game/level/PoolStock.h"

class LevelGeneratorConfigSO : public Asset {
public:
    float spawnAheadDistance = 60;                        // only used without useDynamicAhead. For a perspective camera it is the minimum
    bool useDynamicAhead = true;                          // depends on the camera's visible width
    float prebufferScreens = 1.5f;                        // visible widths to build ahead
    float minSpawnAheadDistance = 40;
    float spawnYOffset = -7.5f;                           // height of the first segment's start
    float despawnDistanceBehindCamera = 30;
    int maxActiveSegments = 0;                            // 0: no limit
    std::vector<PoolStock> stock;                         // pooled objects besides those of the level's segments, or in other numbers

    void OnValidate() override;
    void Describe(Fields& f);
};
