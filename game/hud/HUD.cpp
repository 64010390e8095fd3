#include "game/hud/HUD.h"
#include "engine/ui/rect.h"
#include "game/ui/UIManager.h"

COMPONENT(HUD)
void HUD::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(coinIconTarget);
}

void HUD::Awake() {
    UIScreen::Awake();
    if (UIManager::Instance) UIManager::Instance->RegisterHUD(this);
}
void HUD::OnDestroy() { if (UIManager::Instance) UIManager::Instance->UnregisterHUD(this); }

void HUD::Reactivate() {
    gameObject->SetActive(true);
    SetTouchable(true);
}
