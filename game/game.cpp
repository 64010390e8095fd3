#include "game/game.h"
#include "engine/scene/assets.h"
#include "engine/scene/world.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/ads/AdsManager.h"
#include "game/core/PreloadState.h"
#include "game/core/calls.h"
#include "game/profile/PlayerManager.h"

void SetUpGame(const std::string& assetFolder) {
    SetLayerNames({"Default", "Player", "Ground", "Platform", "Obstacle", "Obstacles", "Enemy", "Pickup", "UI"});
    SetStepOrder({"ScrollService", "LevelGenerator", "BackgroundManager", "...",
                  "PlayerController", "PetFollower", "ScrollableManager", "CameraManager", "ParallaxLayer", "BackgroundYFollow", "ForegroundSpawner"});
    Text::Localize = Localize;
    Button::PlaySound = [](const std::string& name) { PlaySfx(name); };
    Assets::LoadFolder(assetFolder);
}

void StartGame(const std::string& scene) {
    if (auto managers = Assets::Find<Template>("Managers")) Instantiate(managers)->surviveSceneLoads = true;
    if (PlayerManager::Instance) PlayerManager::Instance->LoadPlayerData();
    if (auto* ads = AdsManager::Instance.get()) ads->InitializeAds();
    PreloadState::IsPreloadLoaded = true;
    World::LoadScene(scene);
}
