#include "game/level/SpawnPointData.h"
#include "engine/base/format.h"
#include "game/level/LevelSegment.h"
#include "game/level/SpawnPointSO.h"

const PlatformData* SpawnPointData::Platform(const LevelSegment& segment) const {
    bool exists = attachedPlatformIndex >= 0 && attachedPlatformIndex < int(segment.platforms.size());
    return exists ? &segment.platforms[size_t(attachedPlatformIndex)] : nullptr;
}

Vec3 SpawnPointData::GetWorldPosition(const LevelSegment& segment) const {
    if (auto* platform = Platform(segment)) {
        auto* instance = platform->instance.get();
        return instance ? instance->Position() + instance->Rotation() * Vec3(platformOffset)
                        : platform->GetWorldPosition(segment) + platform->GetWorldRotation(segment) * Vec3(platformOffset);
    }
    return segment.PlaceInWorld(localPosition, relativeToGround);
}

Quat SpawnPointData::GetWorldRotation(const LevelSegment& segment) const {
    bool onSlope = followSlope && relativeToGround && !IsAttachedToPlatform();
    auto* platform = Platform(segment);
    return (platform ? platform->GetWorldRotation(segment) : Quat::Angle(onSlope ? segment.SlopeAngle() : 0)) * Quat::Angle(rotationOffset);
}

void SpawnPointData::SnapToGrid() {
    auto& grid = LevelSegmentEditorConfigSO::Instance();
    localPosition = grid.Snap(localPosition);
    platformOffset = grid.Snap(platformOffset);
}

std::string SpawnPointData::GetDisplayName() const {
    return IsAttachedToPlatform() ? Format("Platform {0} ({1:F1}, {2:F1})", attachedPlatformIndex, platformOffset.x, platformOffset.y)
                                  : Format("({0:F1}, {1:F1})", localPosition.x, localPosition.y);
}

void SpawnPointData::OnValidate() { if (std::exchange(flipSpawn, false)) rotationOffset = std::fmod(rotationOffset + 180, 360.f); }

void SpawnPointData::Describe(Fields& f) {
    FIELDS(localPosition, relativeToGround, followSlope, attachedPlatformIndex, platformOffset, config, pattern, rotationOffset, flipSpawn,
           movement, shooting, laserOverrides, spikesOverrides, tutorialOverrides, signOverrides, enemyPatrolOverrides,
           enemyShootingOverrides);
}

const LevelSegmentEditorConfigSO& LevelSegmentEditorConfigSO::Instance() {
    static const LevelSegmentEditorConfigSO defaults;
    auto authored = Assets::Find<LevelSegmentEditorConfigSO>("LevelSegmentEditorConfig");
    return authored ? *authored : defaults;
}

ASSET(LevelSegmentEditorConfigSO)
void LevelSegmentEditorConfigSO::Describe(Fields& f) {
    FIELDS(defaultPlatformWidth, defaultPlatformHeight, minPlatformWidth, defaultSpawnHeight, defaultGapWidth, minGapWidth, gridSnap,
           validationIndicatorScale, validationPulseSpeed, validationIndicatorPulse, autoExpandValidation, errorColor, warningColor,
           handleSizeMultiplier, showLabelsOnUnselected, showPlatformThumbnails);
    for (auto* width : {"defaultPlatformWidth", "defaultGapWidth"}) f[width].Range(0.5f, Infinity);
    for (auto* size : {"defaultPlatformHeight", "minPlatformWidth", "minGapWidth", "gridSnap"}) f[size].Range(0.1f, Infinity);
    f["validationIndicatorScale"].Range(0.1f, 3);
    f["validationPulseSpeed"].Range(1, 10);
    f["handleSizeMultiplier"].Range(0.5f, 2);
}
