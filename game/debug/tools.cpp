#include "game/debug/tools.h"
#include "engine/scene/assets.h"

void AddDeveloperTools() {
    Assets::LoadPart("debug");
    Instantiate(Assets::Find<Template>("DeveloperTools"))->surviveSceneLoads = true;
}
