// Sets the game up and starts it. Everything that plays it (the window, the playtest, the bench) begins here.
#pragma once
#include <string>

inline constexpr const char* GameTitle = "Bitsprint";

void SetUpGame(const std::string& assetFolder);           // layers, step order, assets
void StartGame(const std::string& scene = "Gameplay");    // the managers, then that scene
