// What effects move by while nobody asks them to stop. On real time, so also while the game is paused.
#pragma once
#include "engine/base/math.h"
#include "engine/base/time.h"

// How much of the way to its aim something goes in this frame, when it follows by `rate` a second.
inline float Following(float rate) { return Clamp01(1 - std::exp(-rate * Time::unscaledDeltaTime)); }
