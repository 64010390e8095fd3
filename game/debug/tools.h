// What developers have in their game and players don't: nothing outside this room names it, and the player's program has neither
// this code nor assets/debug/.
#pragma once

void AddDeveloperTools();                                 // between setting the game up and starting it
