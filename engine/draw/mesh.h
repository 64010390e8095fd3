// Meshes of any shape. Each group of triangles, a submesh, can have its own material.
#pragma once
#include "engine/draw/renderer.h"

struct Mesh {
    std::vector<Vec3> vertices;                           // in the object's space
    std::vector<Vec2> uv;                                 // one per vertex, or none. (0, 0) is the picture's lower left corner
    std::vector<Vec3> normals;                            // one per vertex, or none
    std::vector<Color> colors;                            // one per vertex, or none
    std::vector<std::vector<int>> submeshes;              // vertex indices, three per triangle
    void Clear();                                         // keeps the memory
};

class MeshRenderer final : public Renderer {
public:
    Mesh mesh;
    std::vector<Ref<Material>> materials;                 // one per submesh; the last one is used for the rest, and `material` if there is none
    std::vector<int> orders;                              // one per submesh, instead of `order`; or empty
    Color color;
    void MeshChanged();                                   // has to be called after vertices were changed

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    void Describe(Fields& f);
private:
    mutable Bounds _local;
    mutable bool _measured = false;
};
