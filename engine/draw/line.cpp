#include "engine/draw/line.h"

COMPONENT(LineRenderer)
void LineRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(points, width, colors, color, worldSpace, loop, textureMode, texture);
}

Bounds LineRenderer::WorldBounds() const {
    Bounds b;
    for (Vec3 p : points) {
        Vec3 at = worldSpace ? p : gameObject->ToWorld(p), half{width / 2, width / 2, 0};
        b.Add(at - half);
        b.Add(at + half);
    }
    return b;
}

// The shader smooths the edges, as thin slanted lines would show steps.
static Material* LineMaterial() {
    static Material* line = Material::Create(Shader::FromText("Line", R"(
        vec4 Surface() {
            float edge = min(across.y, 1.0 - across.y) / max(fwidth(across.y), 0.0001);
            return Picture(uv) * tint * vec4(1.0, 1.0, 1.0, clamp(edge, 0.0, 1.0));
        })"));
    return line;
}

LineRenderer::LineRenderer() { LineMaterial()->OnValidate(); }

void LineRenderer::Draw(DrawList& list, DrawCall call, const Camera& camera) {
    constexpr float SharpestCorner = 0.35f;               // limits how far the outer edge of a sharp corner extends
    size_t count = points.size();
    if (count < 2) return;
    static std::vector<Vec3> path;
    path.clear();
    for (Vec3 p : points) path.push_back(worldSpace ? p : gameObject->ToWorld(p));
    if (loop) path.push_back(path[0]);
    count = path.size();
    float length = 0;
    for (size_t i = 1; i < count; i++) length += Length(path[i] - path[i - 1]);
    if (length <= 0) return;

    if (!call.material) call.material = LineMaterial();
    call.texture = texture.get();
    DrawList::Mesh out = list.Add(call, int(count * 2), int(count - 1) * 6);
    Vec3 eye = camera.gameObject->Position(), ahead = camera.gameObject->Rotation() * Vec3{0, 0, 1};
    float along = 0;
    for (size_t i = 0; i < count; i++) {
        bool closed = loop && (i == 0 || i == count - 1);
        Vec3 before = closed ? path[count - 2] : path[i ? i - 1 : 0], after = closed ? path[1] : path[std::min(i + 1, count - 1)];
        Vec3 in = Normalized(path[i] - before), on = Normalized(after - path[i]);
        Vec3 view = camera.orthographic ? ahead : path[i] - eye;
        Vec3 side = Normalized(Cross(view, Normalized(in + on)));
        Vec3 straight = Normalized(Cross(view, Length(on) > 0 ? on : in));
        float t = along / length;
        float half = width / 2 / std::max(SharpestCorner, Dot(side, straight));
        Color c = colors.Empty() ? color : colors.Evaluate(t) * color;
        float u = textureMode == LineTextureMode::Stretch ? t : along / std::max(width, 1e-4f);
        out.vertices[i * 2] = {path[i] - side * half, {u, 1}, {t, 0}, c};
        out.vertices[i * 2 + 1] = {path[i] + side * half, {u, 0}, {t, 1}, c};
        if (i + 1 < count) along += Length(path[i + 1] - path[i]);
    }
    for (uint32_t i = 0, *to = out.indices; i + 1 < uint32_t(count); i++, to += 6) {
        uint32_t a = i * 2;
        to[0] = a; to[1] = a + 2; to[2] = a + 3;
        to[3] = a; to[4] = a + 3; to[5] = a + 1;
    }
}
