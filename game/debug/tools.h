// The developer's tools, which the players' game doesn't have: nothing outside this room refers to them, and the players' program
// contains neither this code nor assets/debug/.
#pragma once

void AddDeveloperTools();                                 // between setting the game up and starting it
