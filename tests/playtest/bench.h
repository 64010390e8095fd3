// Measures the start of the game, a minute of running in each world, and a minute in each main menu.
#pragma once

// Prints the time of the game's own work per frame, allocations, draw calls, memory and start times. False when something could
// not be measured. `places`: also prints where allocations are made. The seed decides which road is built.
bool Bench(bool places, int seed);
