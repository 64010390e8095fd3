#include "engine/draw/sprite.h"
#include <algorithm>

COMPONENT(SpriteRenderer)
void SpriteRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(sprite, color, flipX, flipY, drawMode, size);
}

// ---- quads ----

namespace {
constexpr size_t MostTiles = 16384;                       // per sprite: more would be a mistake in the authored sizes

// A section of a sprite along one axis: its position, and the part of the picture that it shows (0 to 1).
struct Part { float from, to, first, last; };

void Cut(std::vector<Part>& parts, SpriteDrawMode mode, float from, float to, float tile, float low, float high, size_t most) {
    parts.clear();
    float length = to - from, edges = (low + high) * tile;
    if (mode == SpriteDrawMode::Simple || length <= 0 || tile <= 0) { parts.push_back({from, to, 0, 1}); return; }
    float fit = edges > length ? length / edges : 1;      // edges shrink if there isn't enough room
    float a = from + low * tile * fit, b = to - high * tile * fit;
    if (low > 0) parts.push_back({from, a, 0, low});
    float middle = (1 - low - high) * tile;
    if (b > a && mode == SpriteDrawMode::Sliced) parts.push_back({a, b, low, 1 - high});
    else if (b > a && middle > 0) {
        middle = std::max(middle, (b - a) / float(most));
        for (float at = a; b - at > 0.0001f * tile; at += middle) {
            float end = std::min(at + middle, b);
            parts.push_back({at, end, low, low + (1 - low - high) * (end - at) / middle});
        }
    }
    if (high > 0) parts.push_back({b, to, 1 - high, 1});
}

// Cuts a section down to the part of the picture without transparent margins.
void Trim(std::vector<Part>& parts, float low, float high) {
    for (auto& p : parts) {
        float scale = (p.to - p.from) / std::max(p.last - p.first, 1e-6f);
        float first = std::max(p.first, low), last = std::min(p.last, high);
        if (last < first) last = first;
        p = {p.from + (first - p.first) * scale, p.from + (last - p.first) * scale, first, last};
    }
    std::erase_if(parts, [](auto& p) { return p.last <= p.first; });
}

// `quads` allocates that many quads; `place` sets the position of a corner. `shaderRepeats` is only called for tiled sprites.
template <class Repeats, class Quads, class Place>
void Write(const Sprite& s, const Rect& uv, const Rect& area, const SpriteShape& shape, const Color& color, Repeats shaderRepeats, Quads quads, Place place) {
    float mirrorX = area.x + area.Right(), mirrorY = area.y + area.Top();
    float perX = area.width ? 1 / area.width : 0, perY = area.height ? 1 / area.height : 0;
    DrawVertex* v;
    auto quad = [&](Part across, Part up) {               // sections with texture coordinates
        if (shape.flipX) { across.from = mirrorX - across.from; across.to = mirrorX - across.to; }
        if (shape.flipY) { up.from = mirrorY - up.from; up.to = mirrorY - up.to; }
        auto corner = [&](float x, float y, float u, float t) { *v++ = {place(Vec3{x, y}), {u, t}, {(x - area.x) * perX, (y - area.y) * perY}, color}; };
        corner(across.from, up.from, across.first, up.first);
        corner(across.to, up.from, across.last, up.first);
        corner(across.to, up.to, across.last, up.last);
        corner(across.from, up.to, across.first, up.last);
    };
    float w = std::max(1.f, s.size.x), h = std::max(1.f, s.size.y), unit = 1 / shape.pixelsPerUnit;
    bool trimmed = s.drawn.width < w || s.drawn.height < h;
    if (shape.mode == SpriteDrawMode::Simple && !trimmed) {   // most sprites
        v = quads(1);
        return quad({area.x, area.Right(), uv.x, uv.Right()}, {area.y, area.Top(), uv.y, uv.Top()});
    }

    static std::vector<Part> columns, rows;
    // If the texture or the shader can repeat the picture, a tiled area is a single quad.
    bool bordered = s.border.left + s.border.right + s.border.bottom + s.border.top > 0;
    bool repeats = shape.mode == SpriteDrawMode::Tiled && !bordered && !trimmed && (s.texture->repeat == TextureRepeat::Everywhere || shaderRepeats());
    if (repeats) {
        columns.assign(1, {area.x, area.Right(), 0, area.width / (w * unit)});
        rows.assign(1, {area.y, area.Top(), 0, area.height / (h * unit)});
    } else {
        Cut(columns, shape.mode, area.x, area.Right(), w * unit, s.border.left / w, s.border.right / w, MostTiles);
        Cut(rows, shape.mode, area.y, area.Top(), h * unit, s.border.bottom / h, s.border.top / h, 1 + MostTiles / (columns.size() + 1));
    }
    Rect kept{s.drawn.x / w, s.drawn.y / h, s.drawn.width / w, s.drawn.height / h};
    if (trimmed) {
        Trim(columns, kept.x, kept.Right());
        Trim(rows, kept.y, kept.Top());
    }

    v = quads(int(columns.size() * rows.size()));
    auto u = [&](float part) { return uv.x + (part - kept.x) / kept.width * uv.width; };
    auto t = [&](float part) { return uv.y + (part - kept.y) / kept.height * uv.height; };
    for (auto& r : rows) for (auto& c : columns) quad({c.from, c.to, u(c.first), u(c.last)}, {r.from, r.to, t(r.first), t(r.last)});
}
}

void AddSprite(FlatMesh& mesh, const Sprite& s, const Rect& area, const SpriteShape& shape, Color color) {
    Write(s, s.uv, area, shape, color, [] { return false; }, [&](int quads) { return mesh.AddQuads(s.texture.get(), quads, s.uv); }, [](Vec3 corner) { return corner; });
}

// ---- in the world ----

// Its texture may have been freed since it was last drawn.
void SpriteRenderer::OnEnlist() {
    Renderer::OnEnlist();
    if (sprite && sprite->texture) sprite->texture->ReadSoon();
}

Rect SpriteRenderer::LocalBounds() const {
    const Sprite* s = sprite.get();
    if (!s) return {};
    if (drawMode == SpriteDrawMode::Simple) return s->LocalBounds();
    return {-s->pivot.x * size.x, -s->pivot.y * size.y, size.x, size.y};
}

Bounds SpriteRenderer::WorldBounds() const { return gameObject->World().Around(LocalBounds()); }

void SpriteRenderer::Draw(DrawList& list, DrawCall call, const Camera&) {
    const Sprite* s = sprite.get();
    if (!s || color.a <= 0) return;
    call.texture = s->texture.get();
    if (!call.Replacement()) call.region = s->uv;         // else all of the other texture is shown
    call.area = LocalBounds();
    const Affine& place = gameObject->World();
    Write(*s, call.region, call.area, {drawMode, flipX, flipY, s->pixelsPerUnit}, color, [&] { return call.ReadsRegion(); },
          [&](int quads) { return list.AddQuads(call, quads); }, [&](Vec3 corner) { return place.Point(corner); });
}

// ---- sprites ----

void ReadPicturesSoon(const GameObject& object) {
    for (Component* c : object.Components()) for (const Field& field : c->Type().fields().fields) {
        if (field.kind->shape != Kind::Reference || !field.kind->asset) continue;
        Thing* named = field.kind->target(reinterpret_cast<const char*>(c) + field.offset);
        auto* sprite = dynamic_cast<Sprite*>(named);
        if (auto* texture = sprite ? sprite->texture.get() : dynamic_cast<Texture*>(named)) texture->ReadSoon();
    }
    for (GameObject* child : object.Children()) ReadPicturesSoon(*child);
}

Rect Sprite::LocalBounds() const {
    Vec2 s = size / pixelsPerUnit;
    return {-pivot.x * s.x, -pivot.y * s.y, s.x, s.y};
}

Sprite* Sprite::Create(Texture* texture, float pixelsPerUnit, Vec2 pivot) {
    auto* s = new Sprite;
    s->texture = texture;
    s->size = {float(texture->Width()), float(texture->Height())};
    s->drawn = {0, 0, s->size.x, s->size.y};
    s->pixelsPerUnit = pixelsPerUnit;
    s->pivot = pivot;
    return s;
}
