#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/loop.h"
#include "engine/platform/app.h"
#include "engine/storage/storage.h"
#include "game/game.h"
#include <cstring>

int PlayInWindow(int count, char** words, void (*start)()) {
    const char* assets = nullptr;
    for (int i = 1; i < count; i++) {
        if (!std::strcmp(words[i], "--assets") && i + 1 < count) assets = words[++i];
        else { LogError(std::string("unknown option '") + words[i] + "'; there is only --assets FOLDER"); return 2; }
    }
    Random::Seed(Random::NewSeed());                      // or every start would draw the same numbers
    SetDataFolder(PlayersFolder(GameTitle));
    if (!App::Open({.title = GameTitle})) return 1;
    SetUpGame(App::FindAssets(assets));
    start();
    RunLoop();
    App::Close();
    return 0;
}
