#include "game/uifx/UIMoveScaleFade.h"
#include "game/core/Tween.h"
#include "game/uifx/MoveScaleFade.h"

static constexpr float ShortestWay = 0.01f;

COMPONENT(UIMoveScaleFade)
void UIMoveScaleFade::Describe(Fields& f) {
    FIELDS(playOnEnable, useUnscaledTime, moveBy, scaleFrom, scaleTo, fromAlpha, toAlpha, duration, delay, curve, loop, loopCount, loopDelay,
           disableOnComplete, destroyOnComplete);
}

void UIMoveScaleFade::Play() {
    Stop();
    _playRoutine = StartRoutine(Run());
}

Routine UIMoveScaleFade::Run() {
    const Vec2 base = RectTransform::Need(gameObject)->AnchoredPosition();
    const MoveScaleFade from{base, scaleFrom, Clamp01(fromAlpha)}, to{base + moveBy, scaleTo, Clamp01(toAlpha)};
    auto nothing = [](float) {};
    auto step = [&](float t) { Lerp(from, to, Along(curve, Clamp01(t))).Show(gameObject); };
    for (int left = loopCount;; left--) {
        from.Show(gameObject);
        co_await TweenSteps(delay, nothing, useUnscaledTime);
        co_await TweenSteps(std::max(duration, ShortestWay), step, useUnscaledTime);
        to.Show(gameObject);
        if (loop) co_await TweenSteps(loopDelay, nothing, useUnscaledTime);
        if (!loop || (loopCount >= 0 && left <= 0)) break;
    }
    _playRoutine = {};
    if (disableOnComplete) gameObject->SetActive(false);
    if (destroyOnComplete) Destroy(gameObject);
}
