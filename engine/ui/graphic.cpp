/*
 * Keeps graphics and mesh effects in the lists of their object's RectTransform, and makes shadows
 * and outlines by rewriting a finished mesh. AddCopies puts the recoloured copies first and the
 * original last, so that it is drawn over them.
 */
#include "engine/ui/graphic.h"
#include "engine/draw/material.h"

void Graphic::Describe(Fields& f) {
    FIELDS(color, material, raycastTarget, block);
    f.Check([](const void* g, const Data& text, Loader& loader) { Material::CheckBlock(static_cast<const Graphic*>(g)->material.get(), text, loader); });
}

RectTransform* Graphic::Transform() const { return RectTransform::Need(gameObject); }
void Graphic::OnEnlist() { Transform()->_graphics.push_back(this); }
// Of may find no rectangle, whereas Need would add one while the graphic is leaving.
void Graphic::OnDelist() { if (auto* r = RectTransform::Of(gameObject)) std::erase(r->_graphics, this); }

bool Graphic::Hit(Vec2 local) const { return Transform()->LocalRect().Contains(local); }
Vec2 Graphic::PreferredSize(float) const { return {}; }

void MeshEffect::OnEnlist() { RectTransform::Need(gameObject)->_meshEffects.push_back(this); }
void MeshEffect::OnDelist() { if (auto* r = RectTransform::Of(gameObject)) std::erase(r->_meshEffects, this); }

// ---- shadows ----

COMPONENT(Shadow)
COMPONENT(Outline)
void Shadow::Describe(Fields& f) { FIELDS(effectColor, effectDistance); }

// Puts copies behind the mesh, texture by texture.
void Shadow::AddCopies(FlatMesh& mesh, std::initializer_list<Vec2> moves) const {
    if (effectColor.a <= 0) return;
    static FlatMesh original;
    std::swap(original.vertices, mesh.vertices);
    std::swap(original.runs, mesh.runs);
    // The swap handed over whatever an earlier call left in `original`.
    mesh.vertices.clear();
    mesh.runs.clear();
    auto add = [&](auto change) {
        size_t from = 0;
        for (auto& run : original.runs) {
            for (; from < size_t(run.end); from++) { mesh.vertices.push_back(original.vertices[from]); change(mesh.vertices.back()); }
            // `end` counts from the start of the mesh, so it is taken anew: with one copy, runs
            // that end at 8 and 12 become runs that end at 8, 12, 20 and 24.
            mesh.runs.push_back({run.texture, run.region, int(mesh.vertices.size())});
        }
    };
    for (Vec2 move : moves) add([&](DrawVertex& v) {
        v.position = v.position + Vec3{move};
        // Multiplied, so that a copy fades with its graphic: 0.5 times 0.5 gives 0.25.
        v.color = effectColor.WithAlpha(effectColor.a * v.color.a);
    });
    add([](DrawVertex&) {});
}

void Shadow::ModifyMesh(FlatMesh& mesh, const Graphic&) { AddCopies(mesh, {effectDistance}); }
void Outline::ModifyMesh(FlatMesh& mesh, const Graphic&) {
    Vec2 d = effectDistance;
    AddCopies(mesh, {{-d.x, -d.y}, {d.x, -d.y}, {d.x, d.y}, {-d.x, d.y}});
}
