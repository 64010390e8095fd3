// The developer's tools, which the players' game doesn't have: nothing outside this folder refers to them, and the players' program
// contains neither this code nor assets/debug/.
#pragma once

void AddDeveloperTools();                                 // has to be called between setting the game up and starting it
