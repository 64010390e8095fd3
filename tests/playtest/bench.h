// Measures the start of the game, a minute of running in each world, of what a run stands still for, and of each main menu.
#pragma once
#include <string>

// Prints the time of the game's own work per frame, allocations, draw calls, painted pixels, memory and start times. False when
// something could not be measured. `part`: only measures those whose name contains it. `places`: also prints where
// allocations are made, `shaders`: the cost of each shader. The seed decides which road is built.
bool Bench(const std::string& part, bool places, bool shaders, int seed);
