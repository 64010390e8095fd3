// Sets the game up and starts it. Everything that plays it (the window, the playtest, the bench) begins here.
#pragma once
#include <string>

inline constexpr const char* GameTitle = "Bitsprint";

void SetUpGame(const std::string& assetFolder);           // loads layers, step order and assets: the player's game, without the tools of game/debug/
void StartGame();                                         // starts as for a player: the preloader loads the rest over the next frames
void StartGameIn(const std::string& scene);               // goes straight into one scene, without asking the online services first, for tools that show only that

// Reads the program's arguments, and returns when the window is closed. `options` names all that the program takes.
int PlayInWindow(int count, char** words, void (*start)() = StartGame, const char* options = "--assets FOLDER");
