// Lights, which are multiplied with the picture of the world. Without any it stays unchanged.
#pragma once
#include "engine/draw/camera.h"

ENUM(LightType, Global, Point);

class Light final : public Component {
public:
    Light();                                              // the constructor runs for templates, too, so the shaders are compiled long before they are used
    LightType lightType = LightType::Point;
    float intensity = 1;                                  // for a global light, the brightness where no other light reaches. Below 0, it takes from the others
    Color color;
    float innerRadius = 0, outerRadius = 1;               // Point: full light within the inner one, none outside the outer one
    void Describe(Fields& f);
};
