// The one loop under all tweens of the game.
#pragma once
#include "engine/base/curve.h"
#include "engine/base/time.h"
#include "engine/scene/routine.h"

// Calls `step` once per frame with the elapsed part of the duration, in the last frame exactly 1. Ends one frame after that, or at
// once if `step` returns false. With a duration of 0 nothing is called. Real time, unless `unscaled` is off.
template <class Step> Routine TweenSteps(float duration, Step step, bool unscaled = true) {
    float elapsed = 0;
    while (elapsed < duration) {
        elapsed += unscaled ? Time::unscaledDeltaTime : Time::deltaTime;
        const float part = std::min(elapsed / duration, 1.f);
        if constexpr (std::is_same_v<decltype(step(0.f)), bool>) { if (!step(part)) co_return; }
        else step(part);
        co_await NextFrame();
    }
}

// The curve's value, or a straight line without one.
inline float Along(const Curve& curve, float part) { return curve.Empty() ? part : curve.Evaluate(part); }
