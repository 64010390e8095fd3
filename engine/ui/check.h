// Finds layout faults on the visible canvases: the playtest fails on them.
#pragma once
#include <string>
#include <vector>

// Cut-off texts, text keys without a text, overlapping buttons or texts, buttons or texts that reach beyond the safe area, and those
// that are too small for the eye or for a finger.
// One line each, beginning with the path of the object.
std::vector<std::string> FindLayoutFaults();
