// A picture of one thing of the game, for whoever makes its content.
#pragma once
#include <string>

// Writes NAME.png into the folder: a template with its colliders and spawn points, or a screen on three shapes of display.
bool DrawSheet(const std::string& name, const std::string& folder);
