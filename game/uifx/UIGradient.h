// Runs colours over the graphic on its object: from one side to the other, between the corners, or around a point.
//
//     Image { sprite: panel-face }  UIGradient { color1: night  color2: violet }      from below to the top
#pragma once
#include "engine/base/curve.h"
#include "engine/ui/graphic.h"

ENUM(GradientMode, Linear, FourCorners, Radial, Diamond)
// How it mixes with the graphic's own colours, and whose opacity counts.
ENUM(GradientBlend, Override, Multiply, Additive, Screen, SoftLight, AlphaOnly)
ENUM(GradientAlpha, PreserveGraphic, Multiply, OverrideGradient)

class UIGradient final : public MeshEffect {
public:
    using Mode = GradientMode;
    using Blend = GradientBlend;
    using AlphaMode = GradientAlpha;

    void SetColors(Color start, Color end, bool disableRamp);
    void SetFourCorners(Color topLeftColor, Color topRightColor, Color bottomLeftColor, Color bottomRightColor);
    void SetGradientRamp(const Gradient& ramp);           // an empty one removes it
    void ApplyAccentColor(Color baseColor, bool replaceRamp = true);   // goes from a lighter to a darker shade of the colour
    void SetMode(Mode value) { mode = value; }
    void SetBlend(Blend value) { blend = value; }
    void SetAlphaMode(AlphaMode value) { alphaMode = value; }
    void SetRadial(Vec2 center, float radius, int detail);
    void SetAngle(float degrees);
    static Color ScaleColor(Color color, float multiplier) { return (color * multiplier).WithAlpha(color.a); }

    void ModifyMesh(FlatMesh& mesh, const Graphic& graphic) override;
    void Describe(Fields& f);
private:
    void Subdivide(FlatMesh& mesh) const;
    Color SampleColor(float t) const;
    Color BlendColor(const Color& gradient, const Color& own) const;

    Mode mode = Mode::Linear;
    Blend blend = Blend::Multiply;
    AlphaMode alphaMode = AlphaMode::PreserveGraphic;
    Color color1, color2{0, 0, 0, 1};
    float angle = 90;                                     // degrees; 0: from left to right, 90: upwards
    bool useGradientRamp = false;                         // it is used instead of the two colours
    Gradient gradientRamp;
    Curve easingCurve = Curve::Linear();
    Color topLeft, topRight, bottomLeft, bottomRight;     // only FourCorners uses these
    Vec2 radialCenter{0.5f, 0.5f};                        // for Radial and Diamond, in parts of the graphic
    float radialRadius = 1;
    int radialDetail = 2;                                 // how often its triangles are divided, so that they can follow a circle
    int maxGeneratedVertices = 1024;
    bool logGeneratedVertexCount = false;
    size_t _logged = 0;
};
