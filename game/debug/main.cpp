// The same game with the developer's tools: bitsprint-developer [--scene NAME] [--assets FOLDER]
#include "engine/base/log.h"
#include "engine/frame.h"
#include "engine/scene/assets.h"
#include "game/debug/tools.h"
#include "game/game.h"
#include <algorithm>
#include <cstring>

static const char* scene = nullptr;                       // none: it starts as a player does
static bool isSceneMissing = false;

int main(int count, char** words) {
    for (int i = 1; i + 1 < count; i++) {
        if (std::strcmp(words[i], "--scene")) continue;
        scene = words[i + 1];
        std::copy(words + i + 2, words + count, words + i);   // the others are read below
        count -= 2;
    }
    const int status = PlayInWindow(count, words, [] {
        AddDeveloperTools();
        if (!scene) return StartGame();
        if (Assets::Find<Template>(scene)) return StartGameIn(scene);
        LogError(std::string("there is no scene '") + scene + "'");
        isSceneMissing = true;
        QuitGame();
    }, "--scene NAME or --assets FOLDER");
    return isSceneMissing ? 2 : status;
}
