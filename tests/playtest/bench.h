// Measures a minute of steady run in the real game.
#pragma once

// Prints the game's own time a frame, allocations, draw calls, memory and the time to the first frame. False when the run
// could not be measured. `places`: also where the allocations came from. Each seed builds another road.
bool Bench(bool places, int seed);
