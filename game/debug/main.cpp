// The same game with the developer's tools: bitsprint-developer [--scene NAME] [--assets FOLDER]
#include "game/debug/tools.h"
#include "game/game.h"
#include <cstring>

static const char* scene = nullptr;                       // none: it starts as a player does

int main(int count, char** words) {
    if (count > 2 && !std::strcmp(words[1], "--scene")) {
        scene = words[2];
        words += 2;
        count -= 2;
    }
    return PlayInWindow(count, words, [] {
        AddDeveloperTools();
        if (scene) StartGameIn(scene); else StartGame();
    });
}
