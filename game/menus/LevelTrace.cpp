#include "game/menus/LevelTrace.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/menus/LevelPanel.h"
#include "game/menus/LevelPanelManager.h"

COMPONENT(LevelTrace)
void LevelTrace::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(levels, line, signal, width, gap, signalSpeed);
}

// Horizontal at both ends and diagonal in between, like the traces in the ground.
struct LevelTrace::Way {
    Vec2 points[4];
    Way(Vec2 from, Vec2 to) {
        float middle = (from.x + to.x) / 2, bend = std::min(std::abs(to.y - from.y), std::abs(to.x - from.x)) / 2;
        points[0] = from;
        points[1] = {middle - bend, from.y};
        points[2] = {middle + bend, to.y};
        points[3] = to;
    }
    Vec2 At(float part) const {
        float x = Lerp(points[0].x, points[3].x, part);
        int i = x < points[1].x ? 0 : x < points[2].x ? 1 : 2;
        return Lerp(points[i], points[i + 1], InverseLerp(points[i].x, points[i + 1].x, x));
    }
    float PartAt(int point) const { return InverseLerp(points[0].x, points[3].x, points[point].x); }
};

void LevelTrace::Build(FlatMesh& mesh, const PixelGrid&) {
    if (!levels || !line) return;
    const auto& panels = levels->Panels();
    auto place = [&](size_t i) { return panels[i]->gameObject->LocalPosition().xy(); };
    const Rect area = Transform()->LocalRect();
    for (size_t i = 0; i + 1 < panels.size(); i++) {
        if (!panels[i] || !panels[i + 1]) continue;
        const LevelPanel &from = *panels[i], &to = *panels[i + 1];
        const Vec2 a = place(i), b = place(i + 1);
        if (b.x < area.x || a.x > area.Right()) continue;
        for (float side : {-0.5f, 0.5f}) DrawWay(mesh, Way(a + Vec2{0, side * gap}, b + Vec2{0, side * gap}), from.StateColor(), to.StateColor());
        if (from.IsDone()) DrawSignal(mesh, Way(a + Vec2{0, gap / 2}, b + Vec2{0, gap / 2}), to.StateColor());
    }

    const size_t selected = size_t(levels->SelectedIndex());
    if (selected >= panels.size() || !panels[selected]) return;
    const Vec2 top = place(selected);
    const Color shade = panels[selected]->StateColor();
    for (float side : {-0.5f, 0.5f}) {
        float x = top.x + side * gap;
        DrawPiece(mesh, {x, top.y}, {x, area.y}, {width / 2, 0}, shade, shade);
    }
}

void LevelTrace::DrawWay(FlatMesh& mesh, const Way& way, Color from, Color to) const {
    for (int i = 0; i < 3; i++)
        DrawPiece(mesh, way.points[i], way.points[i + 1], {0, width / 2}, Lerp(from, to, way.PartAt(i)), Lerp(from, to, way.PartAt(i + 1)));
}

// `half`: from the middle of the line to its edge.
void LevelTrace::DrawPiece(FlatMesh& mesh, Vec2 a, Vec2 b, Vec2 half, Color from, Color to) const {
    const float x = line->uv.x + line->uv.width / 2;
    DrawVertex* v = mesh.AddQuads(line->texture.get(), 1, line->uv);
    v[0] = {a - half, {x, line->uv.y}, {}, from * color};
    v[1] = {b - half, {x, line->uv.y}, {}, to * color};
    v[2] = {b + half, {x, line->uv.Top()}, {}, to * color};
    v[3] = {a + half, {x, line->uv.Top()}, {}, from * color};
}

void LevelTrace::DrawSignal(FlatMesh& mesh, const Way& way, Color shade) const {
    if (!signal) return;
    const float part = float(std::fmod(Time::realtime * signalSpeed, 1));
    const Vec2 at = way.At(part), half = signal->size / 2;
    mesh.AddQuad(signal->texture.get(), {at.x - half.x, at.y - half.y, signal->size.x, signal->size.y}, signal->uv, shade);
}
