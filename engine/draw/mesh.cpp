#include "engine/draw/mesh.h"

COMPONENT(MeshRenderer)
void MeshRenderer::Describe(Fields& f) { Renderer::Describe(f); FIELDS(materials, color); }

void Mesh::Clear() {
    vertices.clear();
    uv.clear();
    normals.clear();
    colors.clear();
    for (auto& s : submeshes) s.clear();
}

void MeshRenderer::MeshChanged() { _measured = false; }

Bounds MeshRenderer::WorldBounds() const {
    if (!_measured) {
        _local = {};
        for (Vec3 v : mesh.vertices) _local.Add(v);
        _measured = true;
    }
    return gameObject->World().Around(_local);
}

void MeshRenderer::Draw(DrawList& list, DrawCall call, const Camera&) {
    const Affine& world = gameObject->World();
    size_t count = mesh.vertices.size();
    bool mapped = mesh.uv.size() == count, coloured = mesh.colors.size() == count;
    for (size_t s = 0; s < mesh.submeshes.size(); s++) {
        auto& triangles = mesh.submeshes[s];
        if (triangles.empty()) continue;
        if (s < orders.size()) call.sort.order = orders[s];
        if (!materials.empty()) call.material = materials[std::min(s, materials.size() - 1)].get();
        DrawList::Mesh out = list.Add(call, int(count), int(triangles.size()));
        for (size_t i = 0; i < count; i++) {
            Vec2 uv = mapped ? mesh.uv[i] : Vec2{};
            out.vertices[i] = {world.Point(mesh.vertices[i]), {uv.x, 1 - uv.y}, uv, coloured ? mesh.colors[i] * color : color};
        }
        for (size_t i = 0; i < triangles.size(); i++) out.indices[i] = uint32_t(triangles[i]);
    }
}
