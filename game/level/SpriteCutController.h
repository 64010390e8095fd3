// Shows only a part of its sprite's width, with soft edges. The sprite's material must use the shader "Sprites/Cut".
#pragma once
#include "engine/scene/component.h"

class SpriteCutController final : public Component {
public:
    float cutLeftNorm = 0, cutRightNorm = 1;              // left and right end of the visible part, as fractions of the sprite's width
    float softnessNorm = 0.02f;

    void Apply();
    void OnEnable() override { Apply(); }
    void Describe(Fields& f);
};
