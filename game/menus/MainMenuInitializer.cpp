#include "game/menus/MainMenuInitializer.h"
#include "engine/scene/world.h"
#include "game/core/PreloadState.h"
#include "game/core/calls.h"
#include "game/exploits/ExploitSO.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/LoadingScreenConfigSO.h"
#include "game/profile/CharacterData.h"
#include "game/profile/FragmentUnlockService.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"

COMPONENT(MainMenuInitializer)
void MainMenuInitializer::Describe(Fields& f) { FIELDS(loadingBackgrounds); }

void MainMenuInitializer::Awake() {
    if (!PreloadState::IsPreloadLoaded) return World::LoadScene("Preloader");
    const bool opensMap = std::exchange(opensLevelMap, false);
    if (!opensMap) ExploitOffer::GiveBack();              // before a screen shows the player's cards. The map has this one chosen
    ShowScreen(ScreenNames::MainMenu);
    ShowScreen(ScreenNames::TopBar);
    LoadingScreen::PreloadSeasonalBackgrounds(loadingBackgrounds.get());
    StartRoutine(AskWhatIsOpen(opensMap));
}

Routine MainMenuInitializer::AskWhatIsOpen(bool opensMap) {
    if (ExploitSO* card = ExploitOffer::Undecided()) co_await ExploitOffer::Make(card);
    if (opensMap) ShowScreen(ScreenNames::LevelSelect);   // after the answer, which may have replaced one of the cards that it shows
    PresentNewPet();
}

// For each finished puzzle. None waits for the egg that the player carries, as he could meanwhile pay for the same pet.
void MainMenuInitializer::PresentNewPet() {
    auto* fragments = FragmentUnlockService::Instance.get();
    if (!fragments || !fragments->CanUnlock()) return;
    const UnlockResult unlocked = fragments->TryUnlock();
    if (!unlocked.Success) return;

    auto& player = *PlayerManager::Instance;              // exists, or nothing would be unlocked
    const std::string name = unlocked.IsCharacter() ? unlocked.UnlockedCharacter->DisplayName() : unlocked.UnlockedName;
    DialogArgs dialog{.Title = Localize("FRAGMENT_PET_TITLE"), .Message = LocalizeFormat("FRAGMENT_PET_MESSAGE", name)};
    const auto goOn = [self = Ref(this)] { if (self) self->PresentNewPet(); };
    const bool runsAlready = player.SelectedPet() == name && !player.HasActiveEgg();   // it has come out of the egg that the player carried
    if (unlocked.IsCharacter() || runsAlready) dialog.OnOk = goOn;
    else {
        dialog.Message += " " + LocalizeFormat("FRAGMENT_PET_QUESTION", name);
        if (player.HasActiveEgg()) dialog.Message += " " + Localize("FRAGMENT_PET_EGG");
        dialog.OnCancel = goOn;
        dialog.CancelLabel = Localize("FRAGMENT_PET_LATER");
        dialog.OnConfirm = [goOn, name] {
            if (PlayerManager::Instance) PlayerManager::Instance->SelectPet(name);
            goOn();
        };
    }
    dialog.ContentBuilder = PictureContent(unlocked.UnlockedIcon.get());
    ShowScreen(ScreenNames::Dialog, dialog);
}
