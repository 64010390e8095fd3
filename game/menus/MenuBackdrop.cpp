#include "game/menus/MenuBackdrop.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/camera/CameraManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/background/BackgroundManager.h"
#include "game/profile/PlayerManager.h"

COMPONENT(MenuBackdrop)
void MenuBackdrop::Describe(Fields& f) { FIELDS(level, cameraPlace, sway, swayTime); }

void MenuBackdrop::Awake() {
    Update();                                             // the city is put up around the camera
    if (auto* cameras = CameraManager::Instance.get()) {
        cameras->StopAllShakes();                         // of the run before
        cameras->SetState(CameraState::Manual);
    }
    auto* background = gameObject->AddComponent<BackgroundManager>();
    background->Initialize();
    const LevelConfigSO* shown = ChosenLevel();
    background->Apply(shown);
    if (shown) shown->ApplyPostProcessing();
}

void MenuBackdrop::Update() {
    Camera* camera = CameraManager::Instance ? CameraManager::Instance->GameplayCam() : nullptr;
    if (!camera) return;
    const double turn = Time::unscaledTime / swayTime * 2 * Pi;
    camera->gameObject->SetPosition(cameraPlace + Vec3{sway.x * float(std::sin(turn)), sway.y * float(std::sin(turn * 1.7)), 0});
}

const LevelConfigSO* MenuBackdrop::ChosenLevel() const {
    auto* player = PlayerManager::Instance.get();
    const LevelInfoSO* chosen = player ? GameManager::Content().GetLevelByIndex(player->SelectedLevel()) : nullptr;
    return chosen && chosen->levelConfig ? chosen->levelConfig.get() : level.get();
}
