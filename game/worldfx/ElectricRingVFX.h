// Animates an electric ring: how wide it is, how it shines, and its colour. Its material uses the shader "Custom/ElectricRing".
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"
#include <functional>

class Renderer;

class ElectricRingVFX final : public Component {
public:
    Ref<Renderer> targetRenderer;                         // none: the one beside it
    bool animateRadius = false;
    float minRadius = 0.25f, maxRadius = 0.4f;            // parts of the picture's width
    float radiusPulseSpeed = 2;                           // radians per second, as the next
    bool animateIntensity = false;
    float minIntensity = 1, maxIntensity = 3, intensityPulseSpeed = 3;
    bool animateColor = false;
    Gradient colorGradient;
    float colorCycleSpeed = 1;                            // cycles per second

    void SetRadius(float radius);
    void SetIntensity(float intensity);
    void SetColor(Color color);
    void Pulse(float targetIntensity, float duration);    // rises to that intensity and returns
    void Expand(float targetRadius, float duration, std::function<void()> onComplete = {});

    void OnEnable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    Routine PulseOnce(float target, float duration);
    Routine ExpandOnce(float target, float duration, std::function<void()> onComplete);
    float Usual(const char* value, float otherwise) const;   // the value that its material has
};
