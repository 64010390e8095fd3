#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/loop.h"
#include "engine/platform/app.h"
#include "engine/storage/storage.h"
#include "game/game.h"
#include <cstring>
#include <fstream>

int PlayInWindow(int count, char** words, void (*start)(), const char* options) {
    const char* assets = nullptr;
    for (int i = 1; i < count; i++) {
        if (!std::strcmp(words[i], "--assets") && i + 1 < count) assets = words[++i];
        else { LogError(std::string("expected ") + options + ", found '" + words[i] + "'"); return 2; }
    }
    Random::Seed(Random::NewSeed());                      // or every start would draw the same numbers
    auto refuse = [](const std::string& why) { App::TellWhyNot(GameTitle, why); return 1; };
    const std::string folder = App::FindAssets(assets);
    for (auto& needed : {folder + "/content.txt", BakedFolder() + "/art/index"})
        if (!std::ifstream(needed)) return refuse("Bitsprint needs the folders 'assets' and 'baked' beside its program, and there is no " + needed + ".");
    SetDataFolder(PlayersFolder(GameTitle));
    if (!LockDataFolder()) return refuse("Bitsprint is already running, and two copies would lose each other's progress.");
    if (!App::Open({.title = GameTitle})) return 1;
    SetUpGame(folder);
    start();
    RunLoop();
    App::Close();
    return 0;
}
