#include "game/worldfx/ElectricRingVFX.h"
#include "engine/base/time.h"
#include "engine/draw/renderer.h"
#include "game/core/Swing.h"
#include "game/core/Tween.h"

void ElectricRingVFX::OnEnable() { if (!targetRenderer) targetRenderer = GetComponent<Renderer>(); }

void ElectricRingVFX::SetRadius(float radius) { if (targetRenderer) targetRenderer->block.SetFloat("_RingRadius", radius); }
void ElectricRingVFX::SetIntensity(float intensity) { if (targetRenderer) targetRenderer->block.SetFloat("_GlowIntensity", intensity); }
void ElectricRingVFX::SetColor(Color color) { if (targetRenderer) targetRenderer->block.SetColor("_Color", color); }

void ElectricRingVFX::Update() {
    auto time = float(Time::time);
    auto wave = [](float low, float high, float speed) { return Lerp(low, high, Swing(Time::time * speed)); };
    if (animateRadius) SetRadius(wave(minRadius, maxRadius, radiusPulseSpeed));
    if (animateIntensity) SetIntensity(wave(minIntensity, maxIntensity, intensityPulseSpeed));
    if (animateColor && !colorGradient.Empty()) SetColor(colorGradient.Evaluate(std::fmod(time * colorCycleSpeed, 1.f)));
}

void ElectricRingVFX::Pulse(float targetIntensity, float duration) { StartRoutine(PulseOnce(targetIntensity, duration)); }
void ElectricRingVFX::Expand(float targetRadius, float duration, std::function<void()> onComplete) {
    StartRoutine(ExpandOnce(targetRadius, duration, std::move(onComplete)));
}

float ElectricRingVFX::Usual(const char* value, float otherwise) const {
    return targetRenderer && targetRenderer->material ? targetRenderer->material->GetFloat(value) : otherwise;
}

Routine ElectricRingVFX::PulseOnce(float target, float duration) {
    float usual = Usual("_GlowIntensity", 2);
    auto there = [=, this](float part) { SetIntensity(Lerp(usual, target, Clamp01(part))); };
    auto back = [=, this](float part) { SetIntensity(Lerp(target, usual, Clamp01(part))); };
    co_await TweenSteps(duration / 2, there, false);
    co_await TweenSteps(duration / 2, back, false);
    SetIntensity(usual);
}

Routine ElectricRingVFX::ExpandOnce(float target, float duration, std::function<void()> onComplete) {
    float usual = Usual("_RingRadius", 0.35f);
    auto step = [=, this](float part) { SetRadius(Lerp(usual, target, SmoothStep(Clamp01(part)))); };
    co_await TweenSteps(duration, step, false);
    SetRadius(target);
    if (onComplete) onComplete();
}

COMPONENT(ElectricRingVFX)
void ElectricRingVFX::Describe(Fields& f) {
    FIELDS(targetRenderer, animateRadius, minRadius, maxRadius, radiusPulseSpeed, animateIntensity, minIntensity, maxIntensity, intensityPulseSpeed,
           animateColor, colorGradient, colorCycleSpeed);
}
