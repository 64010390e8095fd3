#include "game/game.h"
#include "engine/scene/assets.h"
#include "engine/scene/world.h"

void SetUpGame(const std::string& assetFolder) {
    SetLayerNames({"Default", "Player", "Ground", "Platform", "Obstacle", "Obstacles", "Enemy", "Pickup", "UI"});
    SetStepOrder({"ScrollService", "LevelGenerator", "BackgroundManager", "...",
                  "PlayerController", "PetFollower", "ScrollableManager", "CameraManager", "ParallaxLayer", "BackgroundYFollow"});
    Assets::LoadFolder(assetFolder);
}

void StartGame() {
    if (auto* managers = Assets::Find<Template>("Managers")) Instantiate(managers)->surviveSceneLoads = true;
    World::LoadScene("Gameplay");
}
