#include "game/level/SegmentThemeSO.h"
#include "engine/draw/sprite.h"
#include "engine/physics/collider.h"
#include "game/core/LevelItemBase.h"
#include "game/level/LevelSegment.h"

namespace {
// Each value that the ground shares with a theme, as a pair.
template <class Theme, class Ground, class Do> void ForEachPair(Theme& t, Ground& g, Do pair) {
    pair(t.enableSurface, g.enableSurface);
    pair(t.surfaceTexture, g.surfaceTexture);
    pair(t.surfaceMaterial, g.surfaceMaterial);
    pair(t.surfaceThickness, g.surfaceThickness);
    pair(t.surfaceZOffset, g.surfaceZOffset);
    pair(t.surfaceTileSizeX, g.surfaceTileSizeX);
    pair(t.surfaceTileSizeY, g.surfaceTileSizeY);
    pair(t.pitMaterial, g.pitMaterial);
    pair(t.meshTexture, g.texture);
    pair(t.meshMaterial, g.material);
    pair(t.meshGroundDepth, g.groundDepth);
    pair(t.meshYOffset, g.yOffset);
    pair(t.meshZOffset, g.zOffset);
    pair(t.meshTileSizeX, g.tileSizeX);
    pair(t.meshTileSizeY, g.tileSizeY);
    pair(t.meshUvOffset, g.uvOffset);
    pair(t.meshUvMode, g.uvMode);
    pair(t.meshClampVerticalUV, g.clampVerticalUV);
    pair(t.meshSortingLayer, g.sortingLayerName);
    pair(t.meshSortingOrder, g.sortingOrder);
    pair(t.meshLayer, g.layerName);
}

template <class T> bool IsNone(const T&) { return false; }
template <class T> bool IsNone(const Ref<T>& asset) { return !asset; }
bool IsNone(const std::string& name) { return name.empty(); }
}

void SegmentThemeSO::ApplyToMesh(SegmentGroundMesh& mesh) const {
    ForEachPair(*this, mesh, [](auto& ours, auto& its) { if (!IsNone(ours)) its = ours; });
    mesh.GenerateMesh();
}

void SegmentThemeSO::CopyFromMesh(const SegmentGroundMesh& mesh) {
    ForEachPair(*this, mesh, [](auto& ours, auto& its) { ours = its; });
}

void SegmentThemeSO::ApplyToSegment(LevelSegment& segment) const {
    ForEachInChildren<SegmentGroundMesh>(*segment.gameObject, [&](auto& mesh) { ApplyToMesh(mesh); }, true);
    if (auto* ground = segment.GroundCollider()) ForEachInChildren<Collider>(*ground->gameObject, [&](auto& piece) { ApplyToCollider(piece); }, true);
    for (auto& platform : segment.platforms) if (platform.instance) ApplyToPlatform(*platform.instance);
}

void SegmentThemeSO::ApplyToCollider(Collider& collider) const {
    if (colliderPhysicsMaterial) collider.sharedMaterial = colliderPhysicsMaterial;
    int layer = LayerIndex(groundLayerName);
    if (layer >= 0) collider.gameObject->layer = layer;
}

void SegmentThemeSO::ApplyToPlatform(GameObject& platform, const PlatformConfigSO* config) const {
    if (config && config->ignoreTheme) return;
    ForEachInChildren<SpriteRenderer>(platform, [&](SpriteRenderer& picture) {
        if (picture.GetComponentInParent<LevelItemBase>()) return;
        if (platformSprite) picture.sprite = platformSprite;
        if (platformMaterial) picture.material = platformMaterial;
        if (platformTint != Color{}) picture.color = platformTint;
    });
}

ASSET(SegmentThemeSO)
void SegmentThemeSO::Describe(Fields& f) {
    FIELDS(enableSurface, surfaceTexture, surfaceMaterial, surfaceThickness, surfaceZOffset, surfaceTileSizeX, surfaceTileSizeY, pitMaterial,
           meshTexture, meshMaterial, meshGroundDepth, meshYOffset, meshZOffset, meshTileSizeX, meshTileSizeY, meshUvOffset, meshUvMode,
           meshClampVerticalUV, meshSortingLayer, meshSortingOrder, meshLayer, colliderPhysicsMaterial, groundLayerName,
           platformSprite, platformMaterial, platformTint, defaultPlatformConfig, previewColor, surfaceUvOffset, useSurfaceAtlas, useGroundAtlas,
           surfaceAtlasColumns, surfaceAtlasRows, groundAtlasColumns, groundAtlasRows, groundAtlasSeed, groundAtlasInset);
    for (auto* count : {"surfaceAtlasColumns", "surfaceAtlasRows", "groundAtlasColumns", "groundAtlasRows"}) f[count].Range(1, 8);
    f["groundAtlasInset"].Range(0.001f, 0.02f);
}
