#include "game/menus/StartRun.h"
#include "game/core/calls.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

void StartRun() {
    if (auto* modifiers = GameplayModifierManager::Instance.get()) modifiers->Clear();   // of an earlier run
    if (auto* screens = UIManager::Instance.get()) screens->HideAll();
    ShowScreen(ScreenNames::Loading, "Gameplay");
}
