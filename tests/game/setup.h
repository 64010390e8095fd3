// The real game's assets, for tests that need them.
#pragma once
#include "engine/platform/app.h"
#include "game/game.h"

inline void UseGameAssets() { [[maybe_unused]] static bool once = (SetUpGame(App::FindAssets()), true); }
