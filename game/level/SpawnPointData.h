// A place in a segment where items appear, and how they are laid out and tuned there.
#pragma once
#include "game/level/SpawnOverrides.h"
#include "game/level/SpawnPattern.h"

class LevelSegment;
class SpawnPointSO;

struct SpawnPointData {
    Vec2 localPosition;
    bool relativeToGround = false;                        // localPosition.y counts from the ground line
    bool followSlope = false;                             // items lean with the ground line
    Ref<SpawnPointSO> config;
    std::optional<SpawnPattern> pattern;                  // none: a single item
    float rotationOffset = 0;
    std::optional<SpikesSpawnOverrides> spikesOverrides;

    Vec3 GetWorldPosition(const LevelSegment& segment) const;
    Quat GetWorldRotation(const LevelSegment& segment) const;
    void Describe(Fields& f);
};
