// The grid and the usual sizes that segments are authored with.
#pragma once
#include "engine/scene/assets.h"

class LevelSegmentEditorConfigSO : public Asset {
public:
    float defaultPlatformWidth = 2, defaultPlatformHeight = 1, minPlatformWidth = 0.5f;
    float defaultSpawnHeight = 1;
    float defaultGapWidth = 2, minGapWidth = 0.5f;
    float gridSnap = 0.5f;

    static const LevelSegmentEditorConfigSO& Instance();  // the asset "LevelSegmentEditorConfig", or these defaults
    float Snap(float value) const { return gridSnap * float(RoundHalfEven(value / gridSnap)); }
    Vec2 Snap(Vec2 v) const { return {Snap(v.x), Snap(v.y)}; }
    Vec3 Snap(Vec3 v) const { return {Snap(v.x), Snap(v.y), v.z}; }
    void Describe(Fields& f);
};
