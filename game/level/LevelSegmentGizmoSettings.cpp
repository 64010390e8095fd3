#include "game/level/LevelSegmentGizmoSettings.h"
#include "game/level/SpawnPointSO.h"

ASSET(LevelSegmentGizmoSettings)
void SpawnPointColorMapping::Describe(Fields& f) { FIELDS(groupTag, color); }
void LevelSegmentGizmoSettings::Describe(Fields& f) {
    FIELDS(halfHeight, startColor, endColor, spanColor, boundaryPointSize, showGroundGhost, groundGhostColor, groundGhostColorSelected, groundGhostOutline,
           groundGhostOutlineSelected, defaultGroundDepth, gapColor, gapMarkerSize, defaultPlatformColor, platformHandleSize, defaultSpawnPointColor,
           spawnPointSize, showSpawnBounds, spawnBoundsColor, showLaserPreview, laserBeamColor, laserBeamColorSelected, laserBeamWidthMultiplier,
           laserImpactColor, spawnPointColors, platformAttachmentTint, platformAttachmentColor, selectionColor, selectionGlowAlpha, zoomColor, showLabels,
           selectedScale);
}

LevelSegmentGizmoSettings* LevelSegmentGizmoSettings::Instance() {
    static Ref<LevelSegmentGizmoSettings> instance;
    if (!instance) instance = Assets::Find<LevelSegmentGizmoSettings>("LevelSegmentGizmoSettings");
    return instance.get();
}

Color LevelSegmentGizmoSettings::GetSpawnPointColor(const SpawnCategorySO* category) const { return category ? category->gizmoColor : defaultSpawnPointColor; }

Color LevelSegmentGizmoSettings::GetSpawnPointColor(std::string_view groupTag) const {
    for (auto& mapping : spawnPointColors) if (!groupTag.empty() && mapping.groupTag == groupTag) return mapping.color;
    return defaultSpawnPointColor;
}
