// A light that comes on as an old lamp does, each time its object appears.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class SwitchedLight final : public Component {
public:
    float brightness = 1;                                 // the intensity that its Light reaches
    float delay = 0;                                      // seconds
    Curve flicker = Curve({{0, 0}, {0.05f, 0.5f}, {0.12f, 0.2f}, {0.5f, 1}});   // from seconds to the part of its brightness

    void OnEnable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    float _time = 0;
};
