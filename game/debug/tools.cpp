#include "game/debug/tools.h"
#include "engine/scene/assets.h"
#include "game/core/Logger.h"

void AddDeveloperTools() {
    Logger::CurrentLevel = Logger::LogLevel::Info;
    Assets::LoadPart("debug");
    Instantiate(Assets::Find<Template>("DeveloperTools"))->surviveSceneLoads = true;
}
