// Squashes something for a moment, and lets it spring back.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/object.h"
#include "game/core/Tween.h"

// From `rest` to `peak` and back, `duration` seconds of game time each way. Curves belong to an asset; without one it moves evenly.
inline Routine ScalePunch(Ref<GameObject> target, Vec3 rest, Vec3 peak, float duration, const Curve* there = nullptr, const Curve* back = nullptr) {
    auto move = [target](const Curve* curve, Vec3 from, Vec3 to, float part) {
        part = Clamp01(part);
        target->SetLocalScale(Lerp(from, to, curve && !curve->Empty() ? curve->Evaluate(part) : part));
    };
    auto squash = [&](float part) { move(there, rest, peak, part); };
    co_await TweenSteps(duration, squash, false);
    auto spring = [&](float part) { move(back, peak, rest, part); };
    co_await TweenSteps(duration, spring, false);
    target->SetLocalScale(rest);
}
