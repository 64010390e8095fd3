// Free shapes: triangles with an own material for each group of them.
#pragma once
#include "engine/draw/renderer.h"

struct Mesh {
    std::vector<Vec3> vertices;                           // in the object's own space
    std::vector<Vec2> uv;                                 // as many as vertices, or none. (0, 0) is the picture's lower left corner
    std::vector<Vec3> normals;                            // the same
    std::vector<Color> colors;                            // the same
    std::vector<std::vector<int>> submeshes;              // triangles, as numbers of vertices
    void Clear();                                         // keeps the memory
};

class MeshRenderer final : public Renderer {
public:
    Mesh mesh;
    std::vector<Ref<Material>> materials;                 // one for each submesh; the last serves the rest, `material` when there is none
    std::vector<int> orders;                              // of each submesh, in place of `order`; none: that one for all
    Color color;
    void MeshChanged();                                   // call it after changing vertices in place

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    void Describe(Fields& f);
private:
    mutable Bounds _local;
    mutable bool _measured = false;
};
