#include "game/game.h"
#include "engine/base/log.h"
#include "engine/scene/assets.h"
#include "engine/scene/world.h"
#include "engine/text/translation.h"
#include "engine/ui/controls.h"
#include "game/boot/Preloader.h"
#include "game/core/Logger.h"
#include "game/core/PreloadState.h"
#include "game/core/calls.h"
#include "game/profile/PlayerManager.h"

void SetUpGame(const std::string& assetFolder) {
    if (Shipping) SetLogListener([](LogKind, const std::string&) { return true; });   // players' devices get no log
    SetLayerNames({"Default", "Player", "Ground", "Platform", "Obstacle", "Obstacles", "Enemy", "Pickup", "UI"});
    // The road moves first. The player steps after all that is on it, his pet after him, and last the scenery, which follows the camera.
    SetStepOrder({"ScrollService", "LevelGenerator", "BackgroundManager", "...",
                  "PlayerController", "PetFollower", "ScrollableManager", "CameraManager", "BackgroundYFollow", "ParallaxLayer", "ForegroundSpawner"});
    Translation::LookUp = Localize;
    Button::PlaySound = [](const std::string& name) { PlaySfx(name); };
    Assets::LoadFolder(assetFolder, "debug");
}

static void StartServices() { Instantiate(Assets::Find<Template>("Services"))->surviveSceneLoads = true; }

void StartGame() {
    StartServices();
    World::LoadScene("Preloader");
}

void StartGameIn(const std::string& scene) {
    StartServices();
    Preloader::InitializeManagersOrdered(*Assets::Find<PreloaderConfigSO>("game-start"));
    PlayerManager::Instance->LoadPlayerData();
    PreloadState::IsPreloadLoaded = true;
    World::LoadScene(scene);
}
