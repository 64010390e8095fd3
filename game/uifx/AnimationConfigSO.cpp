#include "game/uifx/AnimationConfigSO.h"

namespace Animation {

ASSET(AnimationConfigSO)
void AnimationConfigSO::Describe(Fields& f) {
    f.Word("preset", "the name of a ready-made animation: Breathing", [](void* config, const Data& d) {
        const auto preset = EnumValue(NamesOf(AnimationPreset()), d.text);
        if (preset) AnimationPresets::Apply(*static_cast<AnimationConfigSO*>(config), AnimationPreset(*preset));
        return preset.has_value();
    });
    FIELDS(animationType, easingType, duration, delay, targetScale, punchIntensity, targetPosition, useLocalPosition, shakeIntensity, uiTargetPosition,
           uiSlideOffset, uiShakeIntensity, targetRotation, punchAngle, targetAlpha, targetColor, flashColor, loop, loopDelay);
}

void AnimationPresets::Apply(AnimationConfigSO& config, AnimationPreset preset) {
    using C = AnimationConfigSO;
    using P = AnimationPreset;
    using T = AnimationType;
    using E = EasingType;
    static constexpr auto Nothing = [](C&) {};
    const struct { P preset; T type; std::optional<E> easing; float duration; void (*more)(C&); } presets[] = {
        {P::PopIn, T::PopIn, E::OutBack, 0.35f, Nothing},
        {P::PopOut, T::PopOut, E::InBack, 0.25f, Nothing},
        {P::FadeIn, T::FadeIn, E::OutQuad, 0.3f, Nothing},
        {P::FadeOut, T::FadeOut, E::InQuad, 0.25f, Nothing},
        {P::SlideInFromBottom, T::UISlideIn, E::OutCubic, 0.4f, [](C& c) { c.uiSlideOffset = {0, -500}; }},
        {P::SlideInFromTop, T::UISlideIn, E::OutCubic, 0.4f, [](C& c) { c.uiSlideOffset = {0, 500}; }},
        {P::SlideInFromLeft, T::UISlideIn, E::OutCubic, 0.4f, [](C& c) { c.uiSlideOffset = {-500, 0}; }},
        {P::SlideInFromRight, T::UISlideIn, E::OutCubic, 0.4f, [](C& c) { c.uiSlideOffset = {500, 0}; }},
        {P::SlideOutToBottom, T::UISlideOut, E::InCubic, 0.3f, [](C& c) { c.uiSlideOffset = {0, -500}; }},
        {P::SlideOutToTop, T::UISlideOut, E::InCubic, 0.3f, [](C& c) { c.uiSlideOffset = {0, 500}; }},
        {P::ButtonPress, T::PunchScale, E::OutQuad, 0.15f, [](C& c) { c.punchIntensity = 0.1f; }},
        {P::ButtonHover, T::ScaleTo, E::OutQuad, 0.2f, [](C& c) { c.targetScale = {1.05f, 1.05f, 1}; }},
        {P::ButtonBounce, T::BounceScale, E::OutElastic, 0.5f, [](C& c) { c.targetScale = {1, 1, 1}; }},
        {P::ShakeError, T::UIShake, {}, 0.4f, [](C& c) { c.uiShakeIntensity = 15; }},
        {P::ShakeLight, T::UIShake, {}, 0.2f, [](C& c) { c.uiShakeIntensity = 5; }},
        {P::PunchSuccess, T::PunchScale, E::OutElastic, 0.4f, [](C& c) { c.punchIntensity = 0.2f; }},
        {P::PunchRotation, T::PunchRotation, {}, 0.3f, [](C& c) { c.punchAngle = 10; }},
        {P::FlashWhite, T::FlashColor, {}, 0.2f, [](C& c) { c.flashColor = {1, 1, 1, 1}; }},
        {P::FlashRed, T::FlashColor, {}, 0.3f, [](C& c) { c.flashColor = {1, 0.3f, 0.3f, 1}; }},
        {P::DamageFlash, T::FlashColor, {}, 0.15f, [](C& c) { c.flashColor = {1, 0, 0, 1}; }},
        {P::Pulse, T::PunchScale, E::InOutQuad, 0.8f, [](C& c) { c.punchIntensity = 0.08f; c.loop = true; c.loopDelay = 0.2f; }},
        {P::Breathing, T::ScaleTo, E::InOutQuad, 1.5f, [](C& c) { c.targetScale = {1.03f, 1.03f, 1}; c.loop = true; c.loopDelay = 0; }},
        {P::AttentionBounce, T::BounceScale, E::OutBounce, 0.6f, [](C& c) { c.targetScale = {1.1f, 1.1f, 1}; c.loop = true; c.loopDelay = 2; }},
    };
    for (auto& p : presets) {
        if (p.preset != preset) continue;
        config.animationType = p.type;
        config.easingType = p.easing.value_or(config.easingType);
        config.duration = p.duration;
        config.delay = 0;
        p.more(config);
    }
}
}
