// A place in a segment where items are spawned, with their layout and overrides.
#pragma once
#include "engine/scene/assets.h"
#include "game/level/ObjectMover.h"
#include "game/level/SpawnOverrides.h"
#include "game/level/SpawnPattern.h"
#include <optional>

class LevelSegment;
class SpawnPointSO;
struct PlatformData;

// The grid and the usual sizes that segments are authored with.
class LevelSegmentEditorConfigSO : public Asset {
public:
    float defaultPlatformWidth = 2, defaultPlatformHeight = 1, minPlatformWidth = 0.5f;
    float defaultSpawnHeight = 1;
    float defaultGapWidth = 2, minGapWidth = 0.5f;
    float gridSnap = 0.5f;
    // For authoring only: how a tool shows a segment's errors and parts.
    float validationIndicatorScale = 1, validationPulseSpeed = 4;
    bool validationIndicatorPulse = false, autoExpandValidation = true;
    Color errorColor{1, 0.2f, 0.2f, 1}, warningColor{1, 0.8f, 0.2f, 1};
    float handleSizeMultiplier = 1;
    bool showLabelsOnUnselected = false, showPlatformThumbnails = true;

    static const LevelSegmentEditorConfigSO& Instance();  // the asset "LevelSegmentEditorConfig", or these defaults
    float Snap(float value) const { return gridSnap * float(RoundHalfEven(value / gridSnap)); }
    Vec2 Snap(Vec2 v) const { return {Snap(v.x), Snap(v.y)}; }
    Vec3 Snap(Vec3 v) const { return {Snap(v.x), Snap(v.y), v.z}; }
    void Describe(Fields& f);
};

struct SpawnPointData {
    Vec2 localPosition;
    bool relativeToGround = false;                        // localPosition.y counts from the ground line
    bool followSlope = false;                             // rotates the items with the ground line
    int attachedPlatformIndex = -1;                       // the index of one of the segment's platforms; -1 for none
    Vec2 platformOffset;                                  // relative to that platform, rotated with it
    Ref<SpawnPointSO> config;
    std::optional<SpawnPattern> pattern;                  // none: a single item
    float rotationOffset = 0;
    bool flipSpawn = false;                               // the old form of a turn by 180 degrees. It becomes part of rotationOffset
    std::optional<ObjectMovement> movement;               // for items that don't move by themselves
    std::optional<ObjectShooting> shooting;               // for items that don't shoot by themselves
    std::optional<LaserSpawnOverrides> laserOverrides;
    std::optional<SpikesSpawnOverrides> spikesOverrides;
    std::optional<TutorialSpawnOverrides> tutorialOverrides;
    std::optional<TextBillboardSpawnOverrides> signOverrides;
    std::optional<EnemyPatrolSpawnOverrides> enemyPatrolOverrides;
    std::optional<EnemyShootingSpawnOverrides> enemyShootingOverrides;

    bool IsAttachedToPlatform() const { return attachedPlatformIndex >= 0; }
    bool HasValidPlatformAttachment(const LevelSegment& segment) const { return !IsAttachedToPlatform() || Platform(segment); }
    const PlatformData* Platform(const LevelSegment& segment) const;   // the platform to which the point is attached, or nullptr
    Vec3 GetWorldPosition(const LevelSegment& segment) const;
    Quat GetWorldRotation(const LevelSegment& segment) const;
    void SnapToGrid();
    std::string GetDisplayName() const;
    void OnValidate();
    void Describe(Fields& f);
};
