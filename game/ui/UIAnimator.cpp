#include "game/ui/UIAnimator.h"
#include "engine/base/random.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/core/Tween.h"

namespace {
using EaseType = UIAnimator::EaseType;
using Callback = UIAnimator::Callback;

float Eased(EaseType ease, float t) {
    switch (ease) {
        case EaseType::EaseInOut: { float u = 2 - (t + t); return t < 0.5f ? (t + t) * t : 1 - 0.5f * u * u; }
        case EaseType::EaseOut: return 1 - (1 - t) * (1 - t);
        case EaseType::EaseIn: return t * t;
        default: return t;
    }
}

float Shaped(const Curve* curve, float t) { return curve ? Clamp01(Along(*curve, t)) : t; }

// `write` gets the shaped progress, and exactly 1 at the end.
template <class Write> Routine Run(float duration, Callback onComplete, const Curve* curve, bool overshoots, Write write) {
    auto step = [&](float t) {
        t = Clamp01(t);
        write(overshoots && curve ? Along(*curve, t) : Shaped(curve, t));
    };
    co_await TweenSteps(duration, step);
    write(1.f);
    if (onComplete) onComplete();
}

// Lerp would miss the end by a rounding.
template <class T> T Between(const T& from, const T& to, float k) { return k == 1 ? to : from + (to - from) * k; }
void SetScale(const Ref<RectTransform>& rect, float x, float y, float z = 1) { rect->gameObject->SetLocalScale({x, y, z}); }
}

Routine UIAnimator::AnimateScaleY(Ref<RectTransform> rect, float from, float to, float duration, Callback onComplete, const Curve* curve) {
    return Run(duration, std::move(onComplete), curve, false, [=](float k) { SetScale(rect, 1, Between(from, to, k)); });
}
Routine UIAnimator::AnimateScaleX(Ref<RectTransform> rect, float from, float to, float duration, Callback onComplete, const Curve* curve) {
    return Run(duration, std::move(onComplete), curve, false, [=](float k) { SetScale(rect, Between(from, to, k), 1); });
}
Routine UIAnimator::AnimateScaleXY(Ref<RectTransform> rect, Vec2 from, Vec2 to, float duration, Callback onComplete, const Curve* curve) {
    return Run(duration, std::move(onComplete), curve, false, [=](float k) { Vec2 s = Between(from, to, k); SetScale(rect, s.x, s.y); });
}
Routine UIAnimator::AnimateBounceScaleY(Ref<RectTransform> rect, float from, float to, float duration, Callback onComplete, const Curve* bounceCurve) {
    return AnimateScaleY(rect, from, to, duration, std::move(onComplete), bounceCurve);
}
Routine UIAnimator::AnimateAlpha(Ref<CanvasGroup> group, float from, float to, float duration, Callback onComplete, const Curve* curve) {
    return Run(duration, std::move(onComplete), curve, false, [=](float k) { group->alpha = Between(from, to, k); });
}
Routine UIAnimator::AnimateMove(Ref<RectTransform> rect, Vec2 from, Vec2 to, float duration, Callback onComplete, const Curve* curve) {
    return Run(duration, std::move(onComplete), curve, true, [=](float k) { rect->SetAnchoredPosition(Between(from, to, k)); });
}
Routine UIAnimator::AnimateFadeScale(Ref<CanvasGroup> group, Ref<RectTransform> rect, float fromScale, float toScale, float fromAlpha, float toAlpha, float duration,
                                     Callback onComplete, const Curve* curve) {
    return Run(duration, std::move(onComplete), curve, false, [=](float k) {
        float s = Between(fromScale, toScale, k);
        SetScale(rect, s, s, s);
        group->alpha = Between(fromAlpha, toAlpha, k);
    });
}
Routine UIAnimator::AnimateSlideY(Ref<RectTransform> rect, float fromY, float toY, float duration, Callback onComplete, const Curve* curve) {
    return Run(duration, std::move(onComplete), curve, false, [=, x = std::optional<float>()](float k) mutable {
        if (!x) x = rect->AnchoredPosition().x;
        rect->SetAnchoredPosition({*x, Between(fromY, toY, k)});
    });
}

// ---- those that come back to where they began ----

Routine UIAnimator::AnimatePunch(Ref<RectTransform> rect, float punchScale, float duration, Callback onComplete, const Curve* curve) {
    Vec3 base = rect->gameObject->LocalScale();
    auto step = [&](float t) {
        t = Clamp01(t);
        float k = curve ? Shaped(curve, t) : Clamp01(std::sin(t * Pi));
        rect->gameObject->SetLocalScale(base * (1 + (punchScale - 1) * k));
    };
    co_await TweenSteps(duration, step);
    rect->gameObject->SetLocalScale(base);
    if (onComplete) onComplete();
}

Routine UIAnimator::AnimateFlipY(Ref<RectTransform> rect, float duration, Callback onComplete, const Curve* curve) {
    auto step = [&](float t) { rect->gameObject->SetLocalRotation(Quat::Euler({0, 180 * Shaped(curve, Clamp01(t)), 0})); };
    co_await TweenSteps(duration, step);
    rect->gameObject->SetLocalRotation({});
    if (onComplete) onComplete();
}

Routine UIAnimator::AnimateShake(Ref<RectTransform> rect, float duration, float strength, int vibrato, Callback onComplete) {
    Vec2 base = rect->AnchoredPosition();
    float jump = duration / float(std::max(vibrato, 1));
    for (float elapsed = 0; elapsed < duration; elapsed += jump) {
        float way = std::sin(Random::Value() * Pi * 2) * strength;
        rect->SetAnchoredPosition({base.x + (1 - elapsed / duration) * way, base.y});
        co_await RealSeconds(jump);
    }
    rect->SetAnchoredPosition(base);
    if (onComplete) onComplete();
}

// ---- values ----

Routine UIAnimator::Tween01(float duration, OnValue onValue, Callback onComplete, const Curve* curve, EaseType ease, bool unscaled, Cancel cancel) {
    bool cancelled = false;
    auto step = [&](float t) {
        cancelled = cancel && cancel();
        t = Clamp01(t);
        if (!cancelled && onValue) onValue(curve ? Along(*curve, t) : Eased(ease, t));
        return !cancelled;
    };
    co_await TweenSteps(duration, step, unscaled);
    if (cancelled) co_return;
    if (onValue) onValue(1);
    if (onComplete) onComplete();
}

Routine UIAnimator::Tween(float from, float to, float duration, OnValue onValue, Callback onComplete, const Curve* curve, EaseType ease, bool unscaled, Cancel cancel) {
    OnValue between;
    if (onValue) between = [=, onValue = std::move(onValue)](float k) { onValue(Between(from, to, k)); };
    return Tween01(duration, std::move(between), std::move(onComplete), curve, ease, unscaled, std::move(cancel));
}

// These read their target when they start, and do nothing when it has been destroyed by then.

template <class G> static Routine FadeGraphic(Ref<G> graphic, float from, float to, float duration, Callback onComplete, const Curve* curve, EaseType ease, bool unscaled) {
    if (!graphic) co_return;
    Color color = graphic->color;
    UIAnimator::OnValue write = [&](float alpha) { graphic->color = color.WithAlpha(alpha); };
    Routine tween = UIAnimator::Tween(from, to, duration, std::move(write), std::move(onComplete), curve, ease, unscaled);
    co_await std::move(tween);
}
Routine UIAnimator::AnimateGraphicAlpha(Ref<Graphic> graphic, float from, float to, float duration, Callback onComplete, const Curve* curve, EaseType ease, bool unscaled) {
    return FadeGraphic(graphic, from, to, duration, std::move(onComplete), curve, ease, unscaled);
}
Routine UIAnimator::AnimateTMPAlpha(Ref<Text> label, float from, float to, float duration, Callback onComplete, const Curve* curve, EaseType ease, bool unscaled) {
    return FadeGraphic(label, from, to, duration, std::move(onComplete), curve, ease, unscaled);
}
Routine UIAnimator::AnimateGraphicColor(Ref<Graphic> graphic, Color from, Color to, float duration, Callback onComplete, const Curve* curve, EaseType ease, bool unscaled) {
    if (!graphic) co_return;
    OnValue write = [&](float k) { graphic->color = Between(from, to, k); };
    Routine tween = Tween01(duration, std::move(write), std::move(onComplete), curve, ease, unscaled);
    co_await std::move(tween);
}
Routine UIAnimator::AnimateMoveBy(Ref<RectTransform> rect, Vec2 delta, float duration, Callback onComplete, const Curve* curve, EaseType ease, bool unscaled) {
    if (!rect) co_return;
    Vec2 start = rect->AnchoredPosition(), end = start + delta;
    OnValue write = [&](float k) { rect->SetAnchoredPosition(Between(start, end, k)); };
    Routine tween = Tween01(duration, std::move(write), std::move(onComplete), curve, ease, unscaled);
    co_await std::move(tween);
}
