// Starts a run of the level and the mode that the player has chosen. A given exploit card changes the rules of the run, and is
// used up.
#pragma once

class ExploitSO;
void StartRun(ExploitSO* installed = nullptr);
