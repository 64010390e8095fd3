// Shows only a stretch of its sprite, with soft ends. The sprite's material must use the shader "Sprites/Cut".
#pragma once
#include "engine/scene/component.h"

class SpriteCutController final : public Component {
public:
    float cutLeftNorm = 0, cutRightNorm = 1;              // where the stretch begins and ends, in parts of the sprite's width
    float softnessNorm = 0.02f;

    void Apply();
    void OnEnable() override { Apply(); }
    void Describe(Fields& f);
};
