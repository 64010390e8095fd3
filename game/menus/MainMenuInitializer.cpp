#include "game/menus/MainMenuInitializer.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/core/PreloadState.h"
#include "game/core/calls.h"
#include "game/exploits/ExploitSO.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/LoadingScreenConfigSO.h"
#include "game/profile/FragmentUnlockService.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"

static constexpr float PictureHeight = 240;

COMPONENT(MainMenuInitializer)
void MainMenuInitializer::Describe(Fields& f) { FIELDS(loadingBackgrounds); }

void MainMenuInitializer::Awake() {
    if (!PreloadState::IsPreloadLoaded) return World::LoadScene("Preloader");
    ExploitOffer::GiveBack();                             // before a screen shows the player's cards
    ShowScreen(ScreenNames::MainMenu);
    ShowScreen(ScreenNames::TopBar);
    if (std::exchange(opensLevelMap, false)) ShowScreen(ScreenNames::LevelSelect);
    LoadingScreen::PreloadSeasonalBackgrounds(loadingBackgrounds.get());
    StartRoutine(AskWhatIsOpen());
}

Routine MainMenuInitializer::AskWhatIsOpen() {
    if (ExploitSO* card = ExploitOffer::Undecided()) co_await ExploitOffer::Make(card);
    PresentNewPet();
}

// Once the player holds all fragments of one. If he carries an egg, the offer waits until it has hatched.
void MainMenuInitializer::PresentNewPet() {
    auto* fragments = FragmentUnlockService::Instance.get();
    auto* player = PlayerManager::Instance.get();
    if (!fragments || !player || player->HasActiveEgg() || !fragments->CanUnlock()) return;
    const UnlockResult unlocked = fragments->TryUnlock();
    if (!unlocked.IsPet()) return;

    DialogArgs dialog{.Title = Localize("FRAGMENT_PET_TITLE"), .Message = LocalizeFormat("FRAGMENT_PET_MESSAGE", unlocked.UnlockedName)};
    dialog.OnConfirm = [name = unlocked.UnlockedName] { if (PlayerManager::Instance) PlayerManager::Instance->SelectPet(name); };
    dialog.OnCancel = [] {};
    dialog.CancelLabel = Localize("FRAGMENT_PET_LATER");
    dialog.ContentBuilder = [icon = unlocked.UnlockedIcon](RectTransform* area) {
        area->gameObject->GetComponent<LayoutElement>()->preferredHeight = PictureHeight;
        auto* picture = area->gameObject->AddComponent<Image>();
        picture->sprite = icon;
        picture->preserveAspect = true;
    };
    ShowScreen(ScreenNames::Dialog, dialog);
}
