// Shows a number as it grows, with ticks that one hears.
#pragma once
#include "game/core/Pulse.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"

// `show` gets the part of the way that `along` makes of the time, in the end exactly 1. It answers whether there is anything new
// to be heard.
template <class Along, class Show> Routine CountUp(float duration, Along along, Ref<SoundEventSO> tick, float tickInterval, Show show) {
    double next = 0;
    auto step = [&](float t) {
        if (!show(Clamp01(along(Clamp01(t)))) || Time::unscaledTime < next) return;
        next = Time::unscaledTime + tickInterval;
        PlaySfx(tick.get());
    };
    co_await TweenSteps(duration, step);
    show(1.f);
}
