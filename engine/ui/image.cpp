/*
 * Turns images into quads. Image::Build first shrinks the area if the aspect is to be kept, then
 * adds the sprite or a plain quad to the mesh, and at last cuts that mesh to the filled part, with
 * Clip along an axis or with FillRadially around the middle. Both use CutQuad, which moves the
 * texture coordinates along with the corners, so that the picture stays in place. RawImage adds
 * just one quad.
 */
#include "engine/ui/image.h"
#include "engine/draw/sprite.h"

namespace {
// Reduces a quad to a part of it: `points` are the new corners, from 0 to 1 across the old one.
void CutQuad(DrawVertex* v, const Vec2 (&points)[4]) {
    // The loop overwrites `v`, so it reads from a copy. Corner 0 has to be the lower left one and
    // corner 2 the one opposite.
    DrawVertex whole[4];
    std::copy_n(v, 4, whole);
    Vec3 size = whole[2].position - whole[0].position;
    for (int i = 0; i < 4; i++) {
        v[i].position = whole[0].position + Vec3{size.x * points[i].x, size.y * points[i].y};
        v[i].uv = whole[0].uv + (whole[2].uv - whole[0].uv) * points[i];
        v[i].across = whole[0].across + (whole[2].across - whole[0].across) * points[i];
    }
}

// Cuts every quad to `area`, so that a bar that fills isn't stretched.
void Clip(FlatMesh& mesh, const Rect& area) {
    for (size_t i = 0; i < mesh.vertices.size(); i += 4) {
        DrawVertex* v = &mesh.vertices[i];
        const Vec3 low = v[0].position, high = v[2].position;
        const float left = InverseLerp(low.x, high.x, area.x), right = InverseLerp(low.x, high.x, area.Right());
        const float bottom = InverseLerp(low.y, high.y, area.y), top = InverseLerp(low.y, high.y, area.Top());
        CutQuad(v, {{left, bottom}, {right, bottom}, {right, top}, {left, top}});
    }
}
}

COMPONENT(Image)
void Image::Describe(Fields& f) {
    FIELDS(sprite);
    Graphic::Describe(f);
    FIELDS(type, preserveAspect, borderScale, fillMethod, fillOrigin, fillClockwise, fillAmount);
    f["fillAmount"].Range(0, 1);
}

// The part of a quad that a clock hand has swept over, as triangles: quads with two equal corners.
void Image::FillRadially(FlatMesh& mesh) const {
    // Only the first quad and the first run are kept, so the mesh must not be empty.
    DrawVertex whole[4];
    std::copy_n(mesh.vertices.data(), 4, whole);
    Texture* texture = mesh.runs[0].texture;
    Rect region = mesh.runs[0].region;
    mesh.Clear();
    // `turn`: quarter turns from the top, in the hand's direction; the corners are at 0.5, 1.5 and so on.
    auto onEdge = [&](float turn) -> Vec2 {
        float angle = (fillClockwise ? turn : -turn) * Pi / 2;
        Vec2 d{std::sin(angle), std::cos(angle)};
        // Lengthens the direction until its larger part is 0.5, which puts the point on the edge:
        // clockwise, turn 0.5 gives the corner {1, 1}.
        float reach = 0.5f / std::max(std::abs(d.x), std::abs(d.y));
        return Vec2{0.5f, 0.5f} + d * reach;
    };
    Vec2 origin = PointOf(fillOrigin) - Vec2{0.5f, 0.5f};
    // Clockwise from the left, `start` is -1, and a `fillAmount` of 0.5 ends at 1, the right side.
    float start = std::atan2(origin.x, origin.y) / (Pi / 2) * (fillClockwise ? 1 : -1), end = start + 4 * fillAmount;
    for (float from = start; from < end;) {
        // A piece ends at the next corner at the latest, as a triangle can't bend around it: -1 to
        // 1 gives pieces that end at -0.5, 0.5 and 1. The small addend makes a start that rounding
        // left just short of a corner count as being on it.
        float to = std::min(end, std::floor(from + 0.5f + 1e-4f) + 0.5f);
        DrawVertex* v = mesh.AddQuads(texture, 1, region);
        std::copy_n(whole, 4, v);
        CutQuad(v, {{0.5f, 0.5f}, onEdge(from), onEdge(to), {0.5f, 0.5f}});
        from = to;
    }
}

void Image::Build(FlatMesh& mesh, const PixelGrid&) {
    if (color.a <= 0) return;
    Rect area = Transform()->LocalRect();
    if (area.width <= 0 || area.height <= 0) return;
    const bool filled = type == ImageType::Filled, radial = filled && fillMethod == FillMethod::Radial;
    if (filled && fillAmount <= 0) return;
    if (!sprite) mesh.AddQuad(nullptr, area, {0, 0, 1, 1}, color);
    else {
        if (preserveAspect && sprite->size.x > 0 && sprite->size.y > 0) {
            float scale = std::min(area.width / sprite->size.x, area.height / sprite->size.y);
            Vec2 size = sprite->size * scale, pivot = Transform()->Pivot();
            // The pivot divides the free space: a sprite of 100 by 50 in an area of 200 by 200
            // becomes 200 by 100, with 50 free below it at a pivot of 0.5.
            area = {area.x + (area.width - size.x) * pivot.x, area.y + (area.height - size.y) * pivot.y, size.x, size.y};
        }
        SpriteShape shape;
        // FillRadially keeps a single quad, so a radial fill asks for the simple shape.
        shape.mode = radial ? SpriteDrawMode::Simple : type == ImageType::Tiled ? SpriteDrawMode::Tiled : SpriteDrawMode::Sliced;
        // For a sprite of 100 pixels per unit and a `borderScale` of 2 this is 0.5, so the borders
        // come out twice as wide.
        shape.pixelsPerUnit = sprite->pixelsPerUnit / (CanvasUnitsPerWorldUnit * std::max(borderScale, 0.001f));
        AddSprite(mesh, *sprite, area, shape, color);
    }
    if (!filled || fillAmount >= 1 || mesh.vertices.empty()) return;
    if (radial) return FillRadially(mesh);
    if (fillMethod == FillMethod::Horizontal) {
        // Has to come before the width is reduced: filled to 0.25 from the right, an area 200 wide
        // at 0 becomes one 50 wide at 150.
        if (PointOf(fillOrigin).x > 0.5f) area.x += area.width * (1 - fillAmount);
        area.width *= fillAmount;
    } else {
        if (PointOf(fillOrigin).y > 0.5f) area.y += area.height * (1 - fillAmount);
        area.height *= fillAmount;
    }
    Clip(mesh, area);
}

Vec2 Image::PreferredSize(float) const { return sprite ? sprite->size * (CanvasUnitsPerWorldUnit / sprite->pixelsPerUnit) : Vec2{}; }
void Image::SetNativeSize() { if (sprite) Transform()->SetSize(PreferredSize(Infinity)); }

COMPONENT(RawImage)
void RawImage::Describe(Fields& f) {
    FIELDS(texture);
    Graphic::Describe(f);
    FIELDS(uv);
}
void RawImage::Build(FlatMesh& mesh, const PixelGrid&) {
    // Textures are stored from the top, so their lower edge is at 1.
    if (color.a > 0) mesh.AddQuad(texture.get(), Transform()->LocalRect(), {uv.x, 1 - uv.y, uv.width, -uv.height}, color);
}
Vec2 RawImage::PreferredSize(float) const { return texture ? Vec2{float(texture->Width()), float(texture->Height())} : Vec2{}; }
