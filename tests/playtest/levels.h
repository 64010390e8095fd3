// Measures how hard each level is and what it pays, by letting simulated players play it.
#pragma once
#include <string>
#include <vector>

// Every player plays every level once with each seed. Without names: all levels. Upgraded players own all upgrades. `frames` says how long
// the phone's frames are: see FrameTimes. `rules` are the ids of modifiers that apply to all runs. False if a name is unknown, or if a run
// crashes or doesn't end.
bool MeasureLevels(const std::vector<std::string>& names, const std::vector<int>& seeds, bool upgraded, const std::string& frames,
                   const std::vector<std::string>& rules);

// Lets the same players run for two minutes in endless runs that have reached their full speed and difficulty, and lists the pieces of
// road. `names` are those of the worlds' endless levels, such as endless-core.
bool MeasureWorlds(const std::vector<std::string>& names, const std::vector<int>& seeds);

// Prints how many hearts players lose between the full progress bar and the gate.
bool MeasureEndings(const std::vector<int>& seeds);

// Tests that a quick player reaches the end of every level in a few runs, and finishes it at least once, some levels also with uneven frames. Prints how many tests passed.
bool TestLevels();
