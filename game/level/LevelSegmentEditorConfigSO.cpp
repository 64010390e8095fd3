#include "game/level/LevelSegmentEditorConfigSO.h"

const LevelSegmentEditorConfigSO& LevelSegmentEditorConfigSO::Instance() {
    static const LevelSegmentEditorConfigSO defaults;
    auto authored = Assets::Find<LevelSegmentEditorConfigSO>("LevelSegmentEditorConfig");
    return authored ? *authored : defaults;
}

ASSET(LevelSegmentEditorConfigSO)
void LevelSegmentEditorConfigSO::Describe(Fields& f) {
    FIELDS(defaultPlatformWidth, defaultPlatformHeight, minPlatformWidth, defaultSpawnHeight, defaultGapWidth, minGapWidth, gridSnap);
    f["gridSnap"].Range(0.1f, Infinity);
}
