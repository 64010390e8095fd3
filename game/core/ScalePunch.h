// Squashes something for a moment, and lets it spring back.
#pragma once
#include "engine/scene/object.h"
#include "game/core/Tween.h"

// From `rest` to `peak` and back, `duration` seconds each way: of game time, unless it is `unscaled`. Curves belong to an asset or
// to the component that runs it; without one it moves evenly.
inline Routine ScalePunch(Ref<GameObject> target, Vec3 rest, Vec3 peak, float duration, const Curve* there = nullptr, const Curve* back = nullptr,
                          bool unscaled = false) {
    auto move = [target](const Curve* curve, Vec3 from, Vec3 to, float part) {
        part = Clamp01(part);
        target->SetLocalScale(Lerp(from, to, curve ? Along(*curve, part) : part));
    };
    auto squash = [&](float part) { move(there, rest, peak, part); };
    co_await TweenSteps(duration, squash, unscaled);
    auto spring = [&](float part) { move(back, peak, rest, part); };
    co_await TweenSteps(duration, spring, unscaled);
    target->SetLocalScale(rest);
}
