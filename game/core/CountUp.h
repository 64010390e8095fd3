// Counts a number up on the screen, with ticking sounds.
#pragma once
#include "game/core/Pulse.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"

// `along` maps the time, 0 to 1, to the progress, which is passed to `show`; the last call gets exactly 1. `show` returns whether
// to play a tick.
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
