#include "game/uifx/UIGradient.h"
#include "engine/base/format.h"
#include "game/core/Note.h"
#include "game/core/Tween.h"

namespace {
constexpr float ShortestReach = 1e-6f;

float SoftLight(float own, float light) {
    return light <= 0.5f ? own - (1 - 2 * light) * own * (1 - own) : own + (2 * light - 1) * (std::sqrt(own) - own);
}

DrawVertex Between(const DrawVertex& a, const DrawVertex& b) {
    return {(a.position + b.position) / 2, (a.uv + b.uv) / 2, (a.across + b.across) / 2, Lerp(a.color, b.color, 0.5f)};
}
}

COMPONENT(UIGradient)
void UIGradient::Describe(Fields& f) {
    FIELDS(mode, blend, alphaMode, color1, color2, angle, useGradientRamp, gradientRamp, easingCurve, topLeft, topRight, bottomLeft, bottomRight,
           radialCenter, radialRadius, radialDetail, maxGeneratedVertices, logGeneratedVertexCount);
}

// ---- settings ----

void UIGradient::SetColors(Color start, Color end, bool disableRamp) {
    color1 = start;
    color2 = end;
    if (disableRamp) useGradientRamp = false;
}

void UIGradient::SetFourCorners(Color topLeftColor, Color topRightColor, Color bottomLeftColor, Color bottomRightColor) {
    mode = Mode::FourCorners;
    topLeft = topLeftColor;
    topRight = topRightColor;
    bottomLeft = bottomLeftColor;
    bottomRight = bottomRightColor;
    useGradientRamp = false;
}

void UIGradient::SetGradientRamp(const Gradient& ramp) {
    gradientRamp = ramp;
    useGradientRamp = !ramp.Empty();
}

void UIGradient::ApplyAccentColor(Color base, bool replaceRamp) {
    const Color light = ScaleColor(base, 1.15f), dark = ScaleColor(base, 0.45f);
    if (mode == Mode::FourCorners) return SetFourCorners(light, ScaleColor(base, 0.8f), ScaleColor(base, 0.65f), dark);
    if (useGradientRamp && replaceRamp) return SetGradientRamp(Gradient({{0, light}, {1, dark}}));
    SetColors(light, dark, true);
}

void UIGradient::SetRadial(Vec2 center, float radius, int detail) {
    radialCenter = {Clamp01(center.x), Clamp01(center.y)};
    radialRadius = Clamp(radius, 0.01f, 1.f);
    radialDetail = Clamp(detail, 0, 4);
}

void UIGradient::SetAngle(float degrees) { angle = Clamp(degrees - std::floor(degrees / 360) * 360, 0.f, 360.f); }

// ---- the colours of the mesh ----

void UIGradient::ModifyMesh(FlatMesh& mesh, const Graphic&) {
    if (mesh.vertices.empty()) return;
    Bounds bounds;
    for (const DrawVertex& v : mesh.vertices) bounds.Add(v.position);
    const Vec2 low = bounds.min.xy(), size = bounds.Size().xy();
    auto paint = [&](auto colorAt) { for (DrawVertex& v : mesh.vertices) v.color = BlendColor(colorAt(v.position.xy()), v.color); };

    if (mode == Mode::Linear) {
        const Vec2 way = DirectionAt(angle);
        float first = Infinity, last = -Infinity;
        for (const DrawVertex& v : mesh.vertices) {
            float at = Dot(way, v.position.xy());
            first = std::min(first, at);
            last = std::max(last, at);
        }
        paint([&](Vec2 at) { return SampleColor(InverseLerp(first, last, Dot(way, at))); });
    } else if (mode == Mode::FourCorners) {
        paint([&](Vec2 at) {
            const float x = InverseLerp(0, size.x, at.x - low.x), y = InverseLerp(0, size.y, at.y - low.y);
            return Lerp(Lerp(bottomLeft, topLeft, y), Lerp(bottomRight, topRight, y), x);
        });
    } else {
        Subdivide(mesh);
        const bool round = mode != Mode::Diamond;
        const Vec2 center = low + size * Vec2{Clamp01(radialCenter.x), Clamp01(radialCenter.y)};
        const float reach = std::max((round ? Length(size) : std::max(size.x, size.y)) / 2 * radialRadius, ShortestReach);
        paint([&](Vec2 at) {
            const Vec2 d = at - center;
            return SampleColor(Clamp01((round ? Length(d) : std::abs(d.x) + std::abs(d.y)) / reach));
        });
    }
    if (logGeneratedVertexCount && std::exchange(_logged, mesh.vertices.size()) != mesh.vertices.size())   // not in every frame
        Note(Tags::Debug, "[UIGradient] {0}: generated {1} vertices for {2} gradient.", gameObject->name, int(_logged), EnumName(mode));
}

// Each triangle becomes four, as often as there is room for them.
void UIGradient::Subdivide(FlatMesh& mesh) const {
    if (radialDetail <= 0) return;
    mesh.MakeTriangles();
    static std::vector<DrawVertex> whole;
    for (int pass = 0; pass < radialDetail && 4 * int(mesh.vertices.size()) <= maxGeneratedVertices; pass++) {
        whole.swap(mesh.vertices);
        mesh.vertices.clear();
        for (size_t i = 0; i + 2 < whole.size(); i += 3) {
            const DrawVertex &a = whole[i], &b = whole[i + 1], &c = whole[i + 2], ab = Between(a, b), bc = Between(b, c), ac = Between(a, c);
            for (const DrawVertex* v : {&a, &ab, &ac, &ab, &b, &bc, &ac, &bc, &c, &ab, &bc, &ac}) mesh.vertices.push_back(*v);
        }
        for (auto& run : mesh.runs) run.end *= 4;
    }
}

Color UIGradient::SampleColor(float t) const {
    t = Clamp01(Along(easingCurve, t));
    return useGradientRamp && !gradientRamp.Empty() ? gradientRamp.Evaluate(t) : Lerp(color1, color2, t);
}

Color UIGradient::BlendColor(const Color& g, const Color& own) const {
    auto each = [&](auto mix) { return Color{mix(g.r, own.r), mix(g.g, own.g), mix(g.b, own.b)}; };
    Color out = g * own;                                  // Multiply
    switch (blend) {
        case Blend::Override: out = g; break;
        case Blend::Additive: out = each([](float a, float b) { return Clamp01(a + b); }); break;
        case Blend::Screen: out = each([](float a, float b) { return 1 - (1 - a) * (1 - b); }); break;
        case Blend::SoftLight: out = each([](float a, float b) { return SoftLight(b, a); }); break;
        case Blend::AlphaOnly: out = own; break;
        case Blend::Multiply: break;
    }
    return out.WithAlpha(alphaMode == AlphaMode::OverrideGradient ? g.a : alphaMode == AlphaMode::Multiply ? g.a * own.a : own.a);
}
