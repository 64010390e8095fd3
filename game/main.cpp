// The game as players get it: bitsprint [--assets FOLDER]
#include "game/game.h"

int main(int count, char** words) { return PlayInWindow(count, words); }
