// A place in a segment where items appear, and how they are laid out and tuned there.
#pragma once
#include "game/level/SpawnOverrides.h"
#include "game/level/SpawnPattern.h"
#include <optional>

class LevelSegment;
class SpawnPointSO;
struct PlatformData;

struct SpawnPointData {
    Vec2 localPosition;
    bool relativeToGround = false;                        // localPosition.y counts from the ground line
    bool followSlope = false;                             // then items lean with it
    int attachedPlatformIndex = -1;                       // of the segment's platforms; none: -1
    Vec2 platformOffset;                                  // from that platform, turned with it
    Ref<SpawnPointSO> config;
    std::optional<SpawnPattern> pattern;                  // none: a single item
    float rotationOffset = 0;
    std::optional<SpikesSpawnOverrides> spikesOverrides;

    const PlatformData* Platform(const LevelSegment& segment) const;   // that it is attached to, or nullptr
    Vec3 GetWorldPosition(const LevelSegment& segment) const;
    Quat GetWorldRotation(const LevelSegment& segment) const;
    void SnapToGrid();
    std::string GetDisplayName() const;
    void Describe(Fields& f);
};
