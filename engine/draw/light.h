// Light over the world's picture. Without any, everything shows as it was painted.
#pragma once
#include "engine/draw/camera.h"

ENUM(LightType, Global, Point);

class Light final : public Component {
public:
    LightType lightType = LightType::Point;
    float intensity = 1;                                  // of a global light: how bright everything is that no other light reaches
    Color color;
    float innerRadius = 0, outerRadius = 1;               // Point: full up to the inner one, nothing from the outer one on
    void Describe(Fields& f);
};
