// Makes its object grow and shrink slightly while it is enabled.
#pragma once
#include "engine/scene/component.h"

class UIScalePulse final : public Component {
public:
    float amplitude = 0.04f;                              // it grows by up to that much
    float speed = 3.2f, lerpSpeed = 12;                   // radians a second; how fast it follows, per second
    float BaseScale = 1;

    void Update() override;
    void Describe(Fields& f);
};
