// Writes music so that it takes a tenth of the room.
#pragma once
#include "tools/sound/synth.h"
#include <string>

bool WritePacked(const std::string& path, const Sound& sound);
