// A line of some width through points, which faces the camera.
#pragma once
#include "engine/base/curve.h"
#include "engine/draw/renderer.h"

ENUM(LineTextureMode, Stretch, Tile);

class LineRenderer final : public Renderer {
public:
    LineRenderer();                                       // the constructor runs for templates, too, so the shader is compiled long before it is drawn
    std::vector<Vec3> points;
    float width = 0.1f;
    Gradient colors;                                      // the colour from the first point (0) to the last (1)
    Color color;
    bool worldSpace = true;                               // off: the points move with the object
    bool loop = false;
    LineTextureMode textureMode = LineTextureMode::Stretch;
    Ref<Texture> texture;                                 // null: the material's main texture

    void SetPoints(std::initializer_list<Vec3> p) { points.assign(p); }
    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    void Describe(Fields& f);
};
