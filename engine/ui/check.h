// Finds layout faults on the visible canvases: the playtest fails on them.
#pragma once
#include <string>
#include <vector>

// Finds texts that are cut off, too small to read or only a key, buttons too small for a finger, and what overlaps or leaves the safe area.
// One line each, beginning with the path of the object.
std::vector<std::string> FindLayoutFaults();
