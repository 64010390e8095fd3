#include "game/level/LevelGeneratorConfigSO.h"

void LevelGeneratorConfigSO::OnValidate() {
    maxActiveSegments = std::max(0, maxActiveSegments);
    spawnAheadDistance = std::max(1.f, spawnAheadDistance);
    prebufferScreens = std::max(0.1f, prebufferScreens);
    minSpawnAheadDistance = std::max(0.f, minSpawnAheadDistance);
    despawnDistanceBehindCamera = std::max(0.f, despawnDistanceBehindCamera);
}

ASSET(LevelGeneratorConfigSO)
void LevelGeneratorConfigSO::Describe(Fields& f) {
    FIELDS(spawnAheadDistance, useDynamicAhead, prebufferScreens, minSpawnAheadDistance, spawnYOffset, despawnDistanceBehindCamera, maxActiveSegments, stock);
}
