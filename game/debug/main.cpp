// The same game with the developer's tools: bitsprint-developer [--assets FOLDER]
#include "game/debug/tools.h"
#include "game/game.h"

int main(int count, char** words) { return PlayInWindow(count, words, AddDeveloperTools); }
