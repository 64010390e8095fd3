// What effects move by while nobody asks them to stop. On real time, so also while the game is paused.
#pragma once
#include "engine/base/math.h"
#include "engine/base/time.h"

// 0 to 1 and back, `speed` radians a second; all that swing equally fast swing together.
inline float Swing(float speed, double offset = 0) { return float(0.5 + 0.5 * std::sin((Time::realtime + offset) * speed)); }

// How much of the way to its aim something goes in this frame, when it follows by `rate` a second.
inline float Following(float rate) { return Clamp01(1 - std::exp(-rate * Time::unscaledDeltaTime)); }
