// A picture of one thing of the game, for whoever makes its content.
#pragma once
#include <string>

// Writes NAME.png into the folder: a template with its colliders and spawn points, a screen on three shapes of display,
// or a skeleton in all its skins and moves.
bool DrawSheet(const std::string& name, const std::string& folder);
