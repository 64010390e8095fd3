#include "game/level/SegmentGroundMesh.h"
#include "engine/draw/mesh.h"
#include "game/core/Logger.h"
#include "game/level/LevelSegment.h"

namespace {
constexpr float CapOverlap = 0.01f;                       // a cap starts this far in front of the earth, so that no seam shows
constexpr size_t Pits = 2;                                // the number of the submesh after earth and surface
constexpr size_t UsualVertices = 128;
constexpr float PitGlowHeight = 1.5f;                     // the light in a gap fades out up to this height above it
constexpr const char* MainTexture = "_MainTex";

void AddVertex(Mesh& mesh, Vec3 place, Vec2 uv, Color color = {}) {
    mesh.vertices.push_back(place);
    mesh.uv.push_back(uv);
    mesh.normals.push_back({0, 0, -1});
    mesh.colors.push_back(color);
}

void AddTriangle(std::vector<int>& to, int a, int b, int c) {
    to.push_back(a);
    to.push_back(b);
    to.push_back(c);
}

// The triangles between rows of vertices, each `columns` quads wide, that start at vertex `first`.
void AddQuads(std::vector<int>& to, int first, int columns, int rows) {
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            int a = first + row * (columns + 1) + column, below = a + columns + 1;
            AddTriangle(to, a, a + 1, below + 1);
            AddTriangle(to, a, below + 1, below);
        }
}
}

void SegmentGroundMesh::Awake() {
    _segment = GetComponentInParent<LevelSegment>();
    _renderer = gameObject->GetOrAddComponent<MeshRenderer>();
    Mesh& mesh = _renderer->mesh;                         // reserves memory now, as a theme may enlarge the mesh during a run
    mesh.vertices.reserve(UsualVertices);
    mesh.uv.reserve(UsualVertices);
    mesh.normals.reserve(UsualVertices);
    mesh.colors.reserve(UsualVertices);
    mesh.submeshes.resize(Pits + 1);
    for (auto& triangles : mesh.submeshes) triangles.reserve(UsualVertices);
}

void SegmentGroundMesh::GenerateMesh() {
    if (!_segment || !_renderer) return;
    static std::vector<LevelSegment::GroundPiece> pieces;
    _segment->GetGroundPieces(pieces);

    Mesh& mesh = _renderer->mesh;
    mesh.Clear();
    mesh.submeshes.resize(pitMaterial ? Pits + 1 : enableSurface ? 2 : 1);
    float start = _segment->startPoint.x, end = _segment->endPoint.x;

    // the gaps first, as the earth has to cover their walls that face away
    if (pitMaterial)
        for (size_t i = 1; i < pieces.size(); i++) AddPit(mesh, pieces[i - 1].right, pieces[i].left);
    if (enableSurface && generateEndCaps)
        for (auto [left, right] : pieces) {
            if (left.x > start) AddEndCap(mesh, left.x, left.y + yOffset);
            if (right.x < end) AddEndCap(mesh, right.x, right.y + yOffset);
        }

    for (auto [left, right] : pieces) {
        bool first = left.x <= start, last = right.x >= end;
        Span span{left.x - (first ? lengthPadding : 0), right.x + (last ? lengthPadding : 0), left.y + yOffset, right.y + yOffset};
        AddGround(mesh, span, enableSurface ? surfaceThickness : 0);
        if (enableSurface) AddSurface(mesh, span);
    }
    _renderer->MeshChanged();
    ApplyPlaceInOrder();
    ApplyMaterials();
}

void SegmentGroundMesh::ApplyPlaceInOrder() {
    _renderer->sortingLayer = sortingLayerName;
    _renderer->order = sortingOrder;
    if (layerName.empty()) return;
    int layer = LayerIndex(layerName);
    if (layer < 0) Logger::LogWarning("[SegmentGroundMesh] Layer '" + layerName + "' not found. Using Default.", Tags::Debug);
    gameObject->layer = std::max(layer, 0);
}

void SegmentGroundMesh::AddGround(Mesh& mesh, const Span& span, float lowered) const {
    int first = int(mesh.vertices.size());
    float width = span.maxX - span.minX, slope = uvMode == GroundUVMode::SlopeRotated ? std::atan2(span.endY - span.startY, width) : 0;
    float cos = std::cos(slope), sin = std::sin(slope);
    for (int row = 0; row <= verticalSubdivisions; row++)
        for (int column = 0; column <= subdivisions; column++) {
            float across = float(column) / float(subdivisions), down = float(row) / float(verticalSubdivisions);
            float x = span.minX + width * across, y = Lerp(span.startY, span.endY, across) - lowered - groundDepth * down;
            Vec2 uv;
            if (uvMode == GroundUVMode::WorldAligned) uv = {x / tileSizeX, y / tileSizeY};
            else {
                float dx = x - span.minX, dy = y - span.startY;
                bool rotated = uvMode == GroundUVMode::SlopeRotated;
                uv.x = (rotated ? dx * cos + dy * sin : dx) / tileSizeX;
                uv.y = clampVerticalUV ? 1 - down : (rotated ? dx * sin - dy * cos : (1 - down) * groundDepth) / tileSizeY;
            }
            AddVertex(mesh, {x, y, zOffset}, uv + uvOffset);
        }
    AddQuads(mesh.submeshes[0], first, subdivisions, verticalSubdivisions);
}

void SegmentGroundMesh::AddSurface(Mesh& mesh, const Span& span) const {
    int first = int(mesh.vertices.size());
    for (int row = 0; row <= 1; row++)
        for (int column = 0; column <= subdivisions; column++) {
            float across = float(column) / float(subdivisions), x = Lerp(span.minX, span.maxX, across);
            float y = Lerp(span.startY, span.endY, across) - surfaceThickness * float(row);
            AddVertex(mesh, {x, y, row ? zOffset : surfaceZOffset}, {x / surfaceTileSizeX, row ? 0.f : 1.f});
        }
    AddQuads(mesh.submeshes[1], first, subdivisions, 1);
}

// The light in a gap. It starts above the gap's lower edge, so that it is visible on every screen.
void SegmentGroundMesh::AddPit(Mesh& mesh, Vec2 left, Vec2 right) const {
    int first = int(mesh.vertices.size());
    float edge = std::min(left.y, right.y) + yOffset;
    for (float depth : {-PitGlowHeight, groundDepth})
        for (float x : {left.x, right.x}) AddVertex(mesh, {x, edge - depth, surfaceZOffset}, {1 + depth / PitGlowHeight, depth});
    AddQuads(mesh.submeshes[Pits], first, 1, 1);
}

// Closes the surface and the earth at the edge of a gap, seen from both sides.
void SegmentGroundMesh::AddEndCap(Mesh& mesh, float x, float topY) const {
    float grey = std::floor((1 - capDarkness) * 255) / 255, edge = topY - surfaceThickness, back = zOffset - CapOverlap;
    Color color{grey, grey, grey, 1};

    int s = int(mesh.vertices.size());
    AddVertex(mesh, {x, topY, surfaceZOffset}, {surfaceZOffset / surfaceTileSizeX, 1}, color);
    AddVertex(mesh, {x, edge, back}, {back / surfaceTileSizeX, 0}, color);
    AddVertex(mesh, {x, edge, surfaceZOffset}, {surfaceZOffset / surfaceTileSizeX, 0}, color);
    AddTriangle(mesh.submeshes[1], s, s + 1, s + 2);
    AddTriangle(mesh.submeshes[1], s, s + 2, s + 1);

    int e = int(mesh.vertices.size());
    float top = uvOffset.y + (clampVerticalUV ? 1 : 0), bottom = uvOffset.y + (clampVerticalUV ? 0 : groundDepth / tileSizeY);
    AddVertex(mesh, {x, edge, back}, {uvOffset.x, top}, color);
    AddVertex(mesh, {x, edge - groundDepth, back}, {uvOffset.x, bottom}, color);
    AddVertex(mesh, {x, edge, surfaceZOffset}, {uvOffset.x + 1, top}, color);
    AddVertex(mesh, {x, edge - groundDepth, surfaceZOffset}, {uvOffset.x + 1, bottom}, color);
    AddTriangle(mesh.submeshes[0], e, e + 2, e + 3);
    AddTriangle(mesh.submeshes[0], e, e + 3, e + 1);
    AddTriangle(mesh.submeshes[0], e + 2, e, e + 1);
    AddTriangle(mesh.submeshes[0], e + 2, e + 1, e + 3);
}

// A texture goes to the material itself, so it shows on all ground that uses it. Ground without a material has a plain one of its own.
void SegmentGroundMesh::ApplyMaterials() {
    if (!_renderer) return;
    auto& materials = _renderer->materials;
    materials.resize(enableSurface ? 2 : 1);
    for (size_t i = 0; i < materials.size(); i++) {
        auto& own = i ? surfaceMaterial : material;
        auto& picture = i ? surfaceTexture : texture;
        if (!own && !_plain[i]) _plain[i].reset(Material::Create());
        materials[i] = own ? own.get() : _plain[i].get();
        if ((picture || !own) && materials[i]->values.GetTexture(MainTexture) != picture) materials[i]->SetTexture(MainTexture, picture.get());
    }
    _renderer->orders.clear();
    if (!pitMaterial) return;
    materials.resize(Pits + 1);
    materials[Pits] = pitMaterial;
    _renderer->orders.assign({_renderer->order, _renderer->order, OrderInPits - 1});
}

void SegmentGroundMesh::SetTexture(Texture* value) { texture = value; ApplyMaterials(); }
void SegmentGroundMesh::SetMaterial(Material* value) { material = value; ApplyMaterials(); }

SegmentGroundMesh::Stats SegmentGroundMesh::GetMeshStats() const {
    if (!_renderer) return {};
    const Mesh& mesh = _renderer->mesh;
    size_t indices = 0;
    for (auto& submesh : mesh.submeshes) indices += submesh.size();
    return {int(mesh.vertices.size()), int(indices / 3), int(mesh.submeshes.size())};
}

COMPONENT(SegmentGroundMesh)
void SegmentGroundMesh::Describe(Fields& f) {
    FIELDS(yOffset, zOffset, lengthPadding, sortingLayerName, sortingOrder, layerName, groundDepth, subdivisions, verticalSubdivisions, uvMode, tileSizeX, tileSizeY, uvOffset, clampVerticalUV,
           material, texture, enableSurface, surfaceThickness, surfaceZOffset, surfaceTileSizeX, surfaceTileSizeY, surfaceMaterial, surfaceTexture,
           generateEndCaps, capDarkness, pitMaterial);
    f["subdivisions"].Range(1, 32);
    f["verticalSubdivisions"].Range(1, 16);
    f["capDarkness"].Range(0, 1);
    for (auto* size : {"groundDepth", "surfaceThickness", "tileSizeX", "tileSizeY", "surfaceTileSizeX", "surfaceTileSizeY"}) f[size].Range(0.01f, Infinity);
}
