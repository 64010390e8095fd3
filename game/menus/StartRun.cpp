#include "game/menus/StartRun.h"
#include "game/core/SceneLoader.h"
#include "game/core/calls.h"
#include "game/menus/MenuCourier.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/run/ExploitOffer.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/TopBar.h"
#include "game/ui/UIManager.h"

void StartRun(ExploitSO* installed) {
    TutorialLevelLauncher::ClearFlag();
    if (auto* modifiers = GameplayModifierManager::Instance.get()) modifiers->Clear();   // an earlier run may have left some
    ExploitOffer::TakeAlong(installed);
    if (auto* screens = UIManager::Instance.get()) screens->HideAll();
    TopBar::StorePreSessionValuesStatic();                // the top bar will count up from these. A menu that had just opened clears them as it closes
    if (auto* loader = SceneLoader::Instance.get()) loader->Prepare("Gameplay");   // while the courier jumps
    auto load = [] { ShowScreen(ScreenNames::Loading, "Gameplay"); };
    if (auto* courier = MenuCourier::Instance.get()) courier->JumpOff(load); else load();
}
