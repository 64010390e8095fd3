// One look for all segments of a level: their ground and their plain platforms. For empty fields the segment's template keeps its
// own values.
#pragma once
#include "game/level/SegmentGroundMesh.h"

class Collider;
class PhysicsMaterial;
class PlatformConfigSO;
class Sprite;

class SegmentThemeSO : public Asset {
public:
    // ---- the strip on top of the ground ----
    bool enableSurface = true;
    Ref<Texture> surfaceTexture;
    Ref<Material> surfaceMaterial;
    float surfaceThickness = 0.3f, surfaceZOffset = -0.1f;
    float surfaceTileSizeX = 1, surfaceTileSizeY = 1;
    Ref<Material> pitMaterial;                            // the material of what shines up from the gaps

    // ---- the earth below it ----
    Ref<Texture> meshTexture;
    Ref<Material> meshMaterial;
    float meshGroundDepth = 5, meshYOffset = 0, meshZOffset = 0;
    float meshTileSizeX = 1, meshTileSizeY = 1;
    Vec2 meshUvOffset;
    GroundUVMode meshUvMode = GroundUVMode::SlopeRotated;
    bool meshClampVerticalUV = true;
    SortingLayer meshSortingLayer;
    int meshSortingOrder = -2;
    std::string meshLayer = "Default";

    // ---- the ground's colliders ----
    Ref<PhysicsMaterial> colliderPhysicsMaterial;
    std::string groundLayerName = "Ground";

    // ---- platforms ----
    Ref<Sprite> platformSprite;
    Ref<Material> platformMaterial;
    Color platformTint;                                   // white changes nothing

    // For authoring only. Atlases aren't supported for the ground yet.
    Ref<PlatformConfigSO> defaultPlatformConfig;
    Color previewColor{0.5f, 0.3f, 0.1f, 1};
    Vec2 surfaceUvOffset;
    bool useSurfaceAtlas = false, useGroundAtlas = false;
    int surfaceAtlasColumns = 1, surfaceAtlasRows = 1, groundAtlasColumns = 1, groundAtlasRows = 1, groundAtlasSeed = 0;
    float groundAtlasInset = 0.002f;

    void ApplyToSegment(LevelSegment& segment) const;
    void ApplyToMesh(SegmentGroundMesh& mesh) const;
    void ApplyToCollider(Collider& collider) const;
    void ApplyToPlatform(GameObject& platform, const PlatformConfigSO* config = nullptr) const;   // does not change the items on the platform
    void CopyFromMesh(const SegmentGroundMesh& mesh);
    void Describe(Fields& f);
};
