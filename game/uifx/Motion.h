// What endless effects move by. On real time, so also while the game is paused.
#pragma once
#include "engine/base/math.h"
#include "engine/base/time.h"

// The share of the remaining way that something covers in this frame when it follows its target at `rate` per second.
inline float Following(float rate) { return Clamp01(1 - std::exp(-rate * Time::unscaledDeltaTime)); }
