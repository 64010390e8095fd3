// What tests of the game share: the real game's assets, and time that passes.
#pragma once
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "game/game.h"
#include <cmath>

inline void UseGameAssets() { [[maybe_unused]] static bool once = (SetUpGame(App::FindAssets()), true); }

constexpr double Frame = 1 / 64.;                         // exact, so that waits come out even
inline void Wait(double seconds) { for (int i = int(std::lround(seconds / Frame)); i > 0; i--) RunFrame(Frame); }
