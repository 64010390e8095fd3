// Draws one asset, for those who make the game's content.
#pragma once
#include <string>

// Writes NAME.png into the folder: a template with its colliders and spawn points, a screen on three shapes of display,
// or a skeleton with all its skins and animations.
bool DrawSheet(const std::string& name, const std::string& folder);
