#include "engine/draw/flat.h"

DrawVertex* FlatMesh::AddQuads(Texture* texture, int count, const Rect& region) {
    size_t from = vertices.size();
    vertices.resize(from + size_t(count) * 4);
    if (runs.empty() || runs.back().texture != texture || !(runs.back().region == region)) runs.push_back({texture, region, 0});
    runs.back().end = int(vertices.size());
    return vertices.data() + from;
}

void FlatMesh::AddQuad(Texture* texture, const Rect& place, const Rect& uv, const Color& color) {
    DrawVertex* v = AddQuads(texture, 1);
    v[0] = {{place.x, place.y}, {uv.x, uv.y}, {}, color};
    v[1] = {{place.Right(), place.y}, {uv.Right(), uv.y}, {}, color};
    v[2] = {{place.Right(), place.Top()}, {uv.Right(), uv.Top()}, {}, color};
    v[3] = {{place.x, place.Top()}, {uv.x, uv.Top()}, {}, color};
}

void FlatMesh::MakeTriangles() {
    if (triangles) return;
    triangles = true;
    static std::vector<DrawVertex> quads;
    quads.swap(vertices);
    vertices.clear();
    for (size_t q = 0; q < quads.size(); q += 4) for (size_t corner : {0, 1, 2, 2, 3, 0}) vertices.push_back(quads[q + corner]);
    for (auto& r : runs) r.end = r.end / 4 * 6;
}

void FlatMesh::Draw(DrawList& list, DrawCall call, const Affine& place, const Color& tint, const Rect& area) {
    float perX = area.width ? 1 / area.width : 0, perY = area.height ? 1 / area.height : 0;
    int from = 0;
    for (auto& run : runs) {
        int count = run.end - from;
        if (count <= 0) continue;
        call.texture = run.texture;
        call.region = run.region;
        call.area = area;
        DrawVertex* out;
        if (triangles) {
            auto mesh = list.Add(call, count, count);
            for (int i = 0; i < count; i++) mesh.indices[i] = uint32_t(i);
            out = mesh.vertices;
        } else out = list.AddQuads(call, count / 4);
        for (int i = 0; i < count; i++) {
            const DrawVertex& v = vertices[size_t(from + i)];
            out[i] = {place.Point(v.position), v.uv, {(v.position.x - area.x) * perX, (v.position.y - area.y) * perY}, v.color * tint};
        }
        from = run.end;
    }
}
