#include "engine/text/worldtext.h"
#include "engine/platform/screen.h"

// The layout uses hundredths of a unit, so that its slack and rounding are as small here as on the canvas.
static constexpr float UnitsPerWorldUnit = 100;

COMPONENT(WorldText)
void WorldText::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(text, key, font, color, size, area, autoSize, wrap, bold, minSize, align, overflow);
}

Bounds WorldText::WorldBounds() const { return gameObject->World().Around(Rect{-area.x / 2, -area.y / 2, area.x, area.y}); }

void WorldText::Draw(DrawList& list, DrawCall call, const Camera& camera) {
    if (Shown().empty() || color.a <= 0) return;
    constexpr float U = UnitsPerWorldUnit;
    _layout.Update(Shown(), {font, size * U, autoSize, minSize * U, align, wrap, overflow, bold}, area * U);
    Affine place = gameObject->World();
    for (float& m : place.m) m /= U;
    if (camera.mirrored) for (int i = 0; i < 3; i++) place.m[i] = -place.m[i];   // turned over once more, about its middle, it can be read
    float distance = std::max(camera.WorldToViewport(place.Position()).z, camera.nearPlane);
    float scale = std::abs(gameObject->WorldScale().y) / U * float(Screen::height) / std::max(camera.ViewHeight(distance), 1e-6f);
    static FlatMesh mesh;
    mesh.Clear();
    PixelGrid grid{scale, scale, false, {}};
    _layout.Build(mesh, Vec2{-area.x, area.y} * (U / 2), grid, {color, nullptr, -1, _sharp.Follow(grid)});
    mesh.Draw(list, call, place, {}, {-area.x * U / 2, -area.y * U / 2, area.x * U, area.y * U});
}
