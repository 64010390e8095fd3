// From the menus into a run of the level and the mode that the player has chosen, by the plain rules, or as a card changes them: it
// is used up.
#pragma once

class ExploitSO;
void StartRun(ExploitSO* installed = nullptr);
