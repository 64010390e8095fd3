// Tints the sprite beside it in a colour that may be brighter than white, so that it glows, and can make it pulse.
#pragma once
#include "engine/draw/sprite.h"

class SpriteGlow final : public Component {
public:
    Color baseColor;
    float intensity = 2;
    bool pulse = false;
    float pulseSpeed = 2;                                 // radians per second
    float pulseMin = 1, pulseMax = 3;                     // intensities

    void Apply() { Apply(intensity); }
    void Apply(float intensityOverride);                  // does not change `intensity`
    void SetGlow(Color color, float newIntensity);

    void OnEnable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    Ref<SpriteRenderer> _spriteRenderer;
};
