#include "game/worldfx/ScreenGlitchEffect.h"
#include "engine/base/random.h"
#include "game/core/IRun.h"
#include "game/core/Tween.h"

void ScreenGlitchEffect::OnEnable() {
    _heard.Add(IRun::OnGameplayManagerCreated, this, &ScreenGlitchEffect::WatchRun);
    WatchRun();
}

void ScreenGlitchEffect::OnDisable() {
    _heard.Clear();
    _run.Clear();
    StopRoutine(_routine);
    Restore();
}

void ScreenGlitchEffect::WatchRun() {
    _run.Clear();
    if (IRun* run = IRun::Current()) _run.Add(run->Events.OnLifeLost, this, &ScreenGlitchEffect::OnLifeLost);
}

void ScreenGlitchEffect::OnLifeLost() {
    StopRoutine(_routine);
    Restore();
    const PostEffects& effects = PostEffects::Current();
    _before = {effects.analogGlitch, effects.digitalGlitch, effects.glitchWeight};
    _routine = StartRoutine(Glitch());
}

Routine ScreenGlitchEffect::Glitch() {
    float rise = std::min(effectDuration, holdPeakTime);
    auto grow = [this](float part) { Show(part); };
    auto fade = [this](float part) { Show(1 - part); };
    co_await TweenSteps(rise, grow);
    co_await TweenSteps(effectDuration - rise, fade);
    Restore();
}

void ScreenGlitchEffect::Show(float part) {
    part = Clamp01(part);
    auto about = [this](float peak) { return Clamp01(peak * (1 + Random::Range(-randomVariance, randomVariance))); };
    PostEffects& effects = PostEffects::Current();
    if (useVolumeWeight) {
        effects.analogGlitch = {true, about(peakScanLineJitter), peakVerticalJump, about(peakHorizontalShake), peakColorDrift};
        effects.digitalGlitch = {true, about(peakDigitalIntensity)};
        effects.glitchWeight = Lerp(0.f, peakWeight, part);
        return;
    }
    auto grown = [&](float before, float peak) { return Lerp(before, about(peak) * part, part); };
    const auto& before = _before->analog;
    effects.analogGlitch = {true, grown(before.scanLineJitter, peakScanLineJitter), grown(before.verticalJump, peakVerticalJump),
                            grown(before.horizontalShake, peakHorizontalShake), grown(before.colorDrift, peakColorDrift)};
    effects.digitalGlitch = {true, grown(_before->digital.intensity, peakDigitalIntensity)};
}

void ScreenGlitchEffect::Restore() {
    if (!_before) return;
    PostEffects& effects = PostEffects::Current();
    effects.analogGlitch = _before->analog;
    effects.digitalGlitch = _before->digital;
    effects.glitchWeight = _before->weight;
    _before.reset();
}

COMPONENT(ScreenGlitchEffect)
void ScreenGlitchEffect::Describe(Fields& f) {
    FIELDS(effectDuration, holdPeakTime, useVolumeWeight, peakWeight, peakScanLineJitter, peakVerticalJump, peakHorizontalShake, peakColorDrift, peakDigitalIntensity,
           randomVariance);
}
