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
void MenuBackdrop::Describe(Fields& f) { FIELDS(level, cameraPlace, sway, swayTime, signs); }

void MenuBackdrop::Awake() {
    Instance = this;
    Update();                                             // places the camera, around which the city is built
    if (auto* cameras = CameraManager::Instance.get()) {
        cameras->StopAllShakes();                         // the last run may have left some
        cameras->SetState(CameraState::Manual);
    }
    auto* background = gameObject->AddComponent<BackgroundManager>();
    background->Initialize();
    const LevelConfigSO* shown = ReachedLevel();
    background->Apply(shown);
    if (shown) shown->ApplyPostProcessing();
}

void MenuBackdrop::Update() {
    Camera* camera = CameraManager::Instance ? CameraManager::Instance->GameplayCam() : nullptr;
    if (!camera) return;
    const double turn = Time::unscaledTime / swayTime * 2 * Pi;
    camera->gameObject->SetPosition(cameraPlace + Vec3{sway.x * float(std::sin(turn)), sway.y * float(std::sin(turn * 1.7)), 0});
}

const LevelConfigSO* MenuBackdrop::ReachedLevel() const {
    auto* player = PlayerManager::Instance.get();
    const LevelInfoSO* reached = player ? GameManager::Content().GetLevelByIndex(player->GetReachedLevel()) : nullptr;
    return reached && reached->levelConfig ? reached->levelConfig.get() : level.get();
}
