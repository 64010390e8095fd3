// What tests of the game share: the real game's assets, and one clock.
#pragma once
#include "engine/base/math.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "game/core/PreloadState.h"
#include "game/game.h"
#include <cmath>

inline void UseGameAssets() { [[maybe_unused]] static bool once = (SetUpGame(App::FindAssets()), PreloadState::IsPreloadLoaded = true); }

constexpr double Frame = 1 / 64.;                         // exact, so that waits come out even
inline void Frames(int count) { for (; count > 0; count--) RunFrame(Frame); }
inline void Wait(double seconds) { Frames(int(std::lround(seconds / Frame))); }

// Infinity when it doesn't happen within that time.
template <class Condition> float SecondsUntil(Condition holds, double within = 5) {
    for (double t = 0; t <= within; t += Frame, Frames(1)) if (holds()) return float(t);
    return Infinity;
}
template <class Condition> bool Happens(Condition holds, double within) { return SecondsUntil(holds, within) < Infinity; }
