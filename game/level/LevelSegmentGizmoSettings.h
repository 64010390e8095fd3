// How developers see a segment while they make it: the colours and sizes of its ends, ground, gaps, platforms and spawn points.
// Most of it has no effect yet.
#pragma once
#include "engine/scene/assets.h"

class SpawnCategorySO;

struct SpawnPointColorMapping {
    std::string groupTag;
    Color color;
    void Describe(Fields& f);
};

class LevelSegmentGizmoSettings final : public Asset {
public:
    static LevelSegmentGizmoSettings* Instance();         // nullptr in the player's game, which comes without

    float halfHeight = 3;
    Color startColor{0.1f, 1, 0.1f, 0.9f}, endColor{1, 0.15f, 0.15f, 0.9f}, spanColor{1, 1, 0, 0.35f};
    float boundaryPointSize = 0.15f;

    bool showGroundGhost = true;
    Color groundGhostColor{0.3f, 0.5f, 0.3f, 0.15f}, groundGhostColorSelected{0.4f, 0.7f, 0.4f, 0.25f};
    Color groundGhostOutline{0.3f, 0.6f, 0.3f, 0.3f}, groundGhostOutlineSelected{0.4f, 0.8f, 0.4f, 0.5f};
    float defaultGroundDepth = 2;

    Color gapColor{1, 0.5f, 0.2f, 0.6f};
    float gapMarkerSize = 0.3f;
    Color defaultPlatformColor{0.5f, 0.8f, 1, 0.6f};
    float platformHandleSize = 0.15f;

    Color defaultSpawnPointColor{0, 1, 0, 1};
    float spawnPointSize = 0.4f;
    bool showSpawnBounds = true;
    Color spawnBoundsColor{1, 0.6f, 0.2f, 0.5f};
    bool showLaserPreview = true;
    Color laserBeamColor{1, 0.15f, 0.1f, 0.45f}, laserBeamColorSelected{1, 0.2f, 0.1f, 0.7f};
    float laserBeamWidthMultiplier = 1;
    Color laserImpactColor{1, 0.9f, 0.3f, 0.8f};
    std::vector<SpawnPointColorMapping> spawnPointColors{
        {"Coins", {1, 0.92156863f, 0.015686275f, 1}}, {"HardObstacles", {1, 0, 0, 1}}, {"SoftObstacles", {1, 0.5f, 0, 1}}, {"PowerUps", {0, 1, 1, 1}}};

    float platformAttachmentTint = 0.3f;
    Color platformAttachmentColor{1, 0, 1, 1};
    Color selectionColor{1, 0.8f, 0.2f, 1};
    float selectionGlowAlpha = 0.3f;
    Color zoomColor{0.3f, 0.7f, 1, 0.6f};
    bool showLabels = true;
    float selectedScale = 1.15f;

    Color GetSpawnPointColor(const SpawnCategorySO* category) const;
    Color GetSpawnPointColor(std::string_view groupTag) const;
    void Describe(Fields& f);
};
