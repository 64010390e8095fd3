// From the menus into a run of the level and the mode that the player has chosen, by the plain rules.
#pragma once

void StartRun();
