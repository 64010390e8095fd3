// Sets the game up and starts it. Everything that plays it (the window, the playtest, the bench) begins here.
#pragma once
#include <string>

inline constexpr const char* GameTitle = "Bitsprint";

void SetUpGame(const std::string& assetFolder);           // layers, step order, assets: the player's game, without the tools of game/debug/
void StartGame();                                         // as a player does: the rest comes within the next frames
void StartGameIn(const std::string& scene);               // at once, without asking any service: for who wants to see only that

int PlayInWindow(int count, char** words, void (*start)() = StartGame);   // what the program's words ask for; until the window is closed
