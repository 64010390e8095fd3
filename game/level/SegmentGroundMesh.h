// Draws a segment's ground: a block of earth under every solid piece, with a separate surface strip on top of it.
#pragma once
#include "engine/draw/renderer.h"

class LevelSegment;
class MeshRenderer;
struct Mesh;

ENUM(GroundUVMode, WorldAligned, SlopeAligned, SlopeRotated)

class SegmentGroundMesh : public Component {
public:
    // ---- place and size ----
    float yOffset = 0, zOffset = 0;                       // offset of the visible ground from the ground line
    float lengthPadding = 0;                              // how far the ground reaches beyond the segment's start and end
    SortingLayer sortingLayerName;
    int sortingOrder = -1;                                // behind what stands on it
    std::string layerName = "Default";
    float groundDepth = 5;
    int subdivisions = 1, verticalSubdivisions = 1;       // columns and rows of each block

    // ---- the earth's texture ----
    GroundUVMode uvMode = GroundUVMode::SlopeAligned;
    float tileSizeX = 1, tileSizeY = 1;                   // the size of one tile in the world
    Vec2 uvOffset;
    bool clampVerticalUV = true;                          // stretches the texture once over the block's height
    Ref<Material> material;                               // none: the plain one
    Ref<Texture> texture;                                 // none: the material's own

    // ---- the surface strip, and the walls of gaps ----
    bool enableSurface = false;
    float surfaceThickness = 0.3f, surfaceZOffset = -0.1f;
    float surfaceTileSizeX = 1, surfaceTileSizeY = 1;
    Ref<Material> surfaceMaterial;
    Ref<Texture> surfaceTexture;
    bool generateEndCaps = false;                         // only together with the surface
    float capDarkness = 0.75f;
    Ref<Material> pitMaterial;                            // the material of a light that shines up behind each gap. Without it, there is no light
    static constexpr int OrderInPits = -10;               // on the default layer: between the earth and the gaps' light

    void GenerateMesh();                                  // has to be called after a change
    void SetTexture(Texture* value);
    void SetMaterial(Material* value);
    struct Stats { int vertices = 0, triangles = 0, submeshes = 0; };
    Stats GetMeshStats() const;

    void Awake() override;
    void OnEnable() override { GenerateMesh(); }
    void Describe(Fields& f);

private:
    struct Span { float minX, maxX, startY, endY; };
    void AddGround(Mesh& mesh, const Span& span, float lowered) const;
    void AddSurface(Mesh& mesh, const Span& span) const;
    void AddPit(Mesh& mesh, Vec2 left, Vec2 right) const;
    void AddEndCap(Mesh& mesh, float x, float topY) const;
    void ApplyMaterials();
    void ApplyPlaceInOrder();
    Ref<LevelSegment> _segment;
    Ref<MeshRenderer> _renderer;
    std::unique_ptr<Material> _plain[2];                  // for earth and surface without a material
};
