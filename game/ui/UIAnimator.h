// Tweens of things on a canvas, as routines that aren't started yet: start them, or wait for them in a routine of your own.
//
//     StartRoutine(UIAnimator::AnimateAlpha(canvasGroup, 0, 1, 0.3f));
//     co_await UIAnimator::AnimatePunch(icon);
//
// A curve takes the place of the ease; one without keys is a straight line. It must outlive the tween: a field of an asset or of the component that runs it.
// Real time, unless `unscaled` is off. A tween that is stopped or cancelled doesn't call back.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/routine.h"
#include <functional>

class CanvasGroup;
class Graphic;
class RectTransform;
class Text;

class UIAnimator {
public:
    enum class EaseType { Linear, EaseIn, EaseOut, EaseInOut };
    using Callback = std::function<void()>;
    using OnValue = std::function<void(float)>;
    using Cancel = std::function<bool()>;

    static Routine AnimateScaleY(Ref<RectTransform> rect, float from, float to, float duration, Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateScaleX(Ref<RectTransform> rect, float from, float to, float duration, Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateScaleXY(Ref<RectTransform> rect, Vec2 from, Vec2 to, float duration, Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateBounceScaleY(Ref<RectTransform> rect, float from, float to, float duration, Callback onComplete = {}, const Curve* bounceCurve = nullptr);
    static Routine AnimateAlpha(Ref<CanvasGroup> group, float from, float to, float duration, Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateMove(Ref<RectTransform> rect, Vec2 from, Vec2 to, float duration, Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateFadeScale(Ref<CanvasGroup> group, Ref<RectTransform> rect, float fromScale, float toScale, float fromAlpha, float toAlpha, float duration,
                                    Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateSlideY(Ref<RectTransform> rect, float fromY, float toY, float duration, Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateShake(Ref<RectTransform> rect, float duration, float strength = 20, int vibrato = 10, Callback onComplete = {});
    static Routine AnimatePunch(Ref<RectTransform> rect, float punchScale = 1.2f, float duration = 0.2f, Callback onComplete = {}, const Curve* curve = nullptr);
    static Routine AnimateFlipY(Ref<RectTransform> rect, float duration, Callback onComplete = {}, const Curve* curve = nullptr);

    // `onValue` gets the eased progress, and 1 at the end; Tween gives it a value between two others.
    static Routine Tween01(float duration, OnValue onValue, Callback onComplete = {}, const Curve* curve = nullptr, EaseType ease = EaseType::Linear,
                           bool unscaled = true, Cancel cancel = {});
    static Routine Tween(float from, float to, float duration, OnValue onValue, Callback onComplete = {}, const Curve* curve = nullptr,
                         EaseType ease = EaseType::Linear, bool unscaled = true, Cancel cancel = {});
    static Routine AnimateGraphicAlpha(Ref<Graphic> graphic, float from, float to, float duration, Callback onComplete = {}, const Curve* curve = nullptr,
                                       EaseType ease = EaseType::Linear, bool unscaled = true);
    static Routine AnimateTMPAlpha(Ref<Text> label, float from, float to, float duration, Callback onComplete = {}, const Curve* curve = nullptr,
                                   EaseType ease = EaseType::Linear, bool unscaled = true);
    static Routine AnimateGraphicColor(Ref<Graphic> graphic, Color from, Color to, float duration, Callback onComplete = {}, const Curve* curve = nullptr,
                                       EaseType ease = EaseType::Linear, bool unscaled = true);
    static Routine AnimateMoveBy(Ref<RectTransform> rect, Vec2 delta, float duration, Callback onComplete = {}, const Curve* curve = nullptr,
                                 EaseType ease = EaseType::Linear, bool unscaled = true);
};
