// Swells something, or squashes it, and lets it spring back: once, or for ever.
//
//     StartRoutine(Pulse(icon, {1, 1, 1}, {1.2f, 1.2f, 1}, 0.1f));
#pragma once
#include "engine/scene/object.h"
#include "game/core/Tween.h"

// How a half of a pulse runs from its start (0) to its end (1). A curve belongs to an asset, or to the component that runs it.
struct Evenly { float operator()(float t) const { return t; } };
struct Softly { float operator()(float t) const { return (1 - std::cos(Pi * t)) / 2; } };
struct AlongCurve {
    const Curve* curve;
    float operator()(float t) const { return Along(*curve, t); }
};

enum class PulseTime { Unscaled, Game };
constexpr int Endless = -1;
constexpr float ShortestHalf = 0.001f;

// From `rest` to `peak` and back, `half` seconds each way.
template <class There = Evenly, class Back = There>
Routine Pulse(Ref<GameObject> target, Vec3 rest, Vec3 peak, float half, int times = 1, There there = {}, Back back = {}, PulseTime time = PulseTime::Unscaled) {
    auto swell = [&](float t) { target->SetLocalScale(Lerp(rest, peak, there(Clamp01(t)))); };
    auto settle = [&](float t) { target->SetLocalScale(Lerp(peak, rest, back(Clamp01(t)))); };
    half = std::max(half, ShortestHalf);                  // an endless one with a length of 0 would never leave the loop
    for (int i = 0; i != times; i++) {
        co_await TweenSteps(half, swell, time == PulseTime::Unscaled);
        co_await TweenSteps(half, settle, time == PulseTime::Unscaled);
    }
    target->SetLocalScale(rest);
}
