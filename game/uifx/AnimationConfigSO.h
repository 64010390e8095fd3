// One animation as data: what moves, how far, how long. An animator on an object plays it.
//
//     knocking: AnimationConfigSO { preset: Pulse  loopDelay: 2 }
#pragma once
#include "engine/scene/assets.h"
#include "game/ui/Ease.h"

namespace Animation {

ENUM(AnimationType, None, ScaleTo, PunchScale, BounceScale, PopIn, PopOut, MoveTo, Shake, RotateTo, PunchRotation, FadeIn, FadeOut, FadeTo, ColorTo, FlashColor,
     UIMoveTo, UIShake, UISlideIn, UISlideOut)
ENUM(AnimationPreset, PopIn, PopOut, FadeIn, FadeOut, SlideInFromBottom, SlideInFromTop, SlideInFromLeft, SlideInFromRight, SlideOutToBottom, SlideOutToTop,
     ButtonPress, ButtonHover, ButtonBounce, ShakeError, ShakeLight, PunchSuccess, PunchRotation, FlashWhite, FlashRed, DamageFlash, Pulse, Breathing,
     AttentionBounce)

class AnimationConfigSO final : public Asset {
public:
    AnimationType animationType = AnimationType::PunchScale;
    EasingType easingType = EasingType::OutQuad;          // used by animations that have no shape of their own
    float duration = 0.5f, delay = 0;                     // seconds of real time

    Vec3 targetScale{1, 1, 1};                            // ScaleTo, BounceScale
    float punchIntensity = 0.2f;                          // PunchScale: how much it grows
    Vec3 targetPosition;                                  // MoveTo
    bool useLocalPosition = true;
    float shakeIntensity = 0.1f;
    Vec2 uiTargetPosition, uiSlideOffset{0, -500};        // UIMoveTo; from where it slides in, or to where it slides out
    float uiShakeIntensity = 10;
    Vec3 targetRotation;                                  // degrees
    float punchAngle = 15;
    float targetAlpha = 1;                                // FadeTo
    Color targetColor, flashColor;                        // ColorTo, FlashColor

    bool loop = false;
    float loopDelay = 0;

    EasingFunction GetEasingFunction() const { return Ease::Of(easingType); }
    void Describe(Fields& f);
};

struct AnimationPresets {                                 // each sets only the fields it needs
    static void Apply(AnimationConfigSO& config, AnimationPreset preset);
};
}
