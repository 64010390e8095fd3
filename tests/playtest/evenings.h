// Plays like a new player for some hours, to see whether prices and rewards always leave a goal within reach.
#pragma once

// Prints for each run what it earned, which goals the player reached, and which things appeared for the first time.
// Each seed is another player. False if a run doesn't end.
bool PlayEvenings(double hours, int seed);
