// Writes music compressed to a tenth of its size.
#pragma once
#include "tools/sound/synth.h"
#include <string>

bool WritePacked(const std::string& path, const Sound& sound);
