#include "game/menus/MenuBackdrop.h"
#include "engine/draw/camera.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/camera/CameraManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/ScrollService.h"
#include "game/level/background/BackgroundManager.h"
#include "game/profile/PlayerManager.h"

COMPONENT(MenuBackdrop)
void MenuBackdrop::Describe(Fields& f) { FIELDS(level, speed, cameraPlace); }

void MenuBackdrop::Awake() {
    if (auto* cameras = CameraManager::Instance.get()) {
        cameras->StopAllShakes();                         // of the run before
        cameras->SetState(CameraState::Manual);
        if (Camera* camera = cameras->GameplayCam()) camera->gameObject->SetPosition(cameraPlace);
    }
    gameObject->AddComponent<ScrollService>()->Initialize(speed);
    auto* background = gameObject->AddComponent<BackgroundManager>();
    background->Initialize();
    const LevelConfigSO* shown = ChosenLevel();
    background->Apply(shown);
    if (shown) shown->ApplyPostProcessing();
}

const LevelConfigSO* MenuBackdrop::ChosenLevel() const {
    auto* content = GameManager::Content();
    auto* player = PlayerManager::Instance.get();
    const LevelInfoSO* chosen = content && player ? content->GetLevelByIndex(player->SelectedLevel()) : nullptr;
    return chosen && chosen->levelConfig ? chosen->levelConfig.get() : level.get();
}
