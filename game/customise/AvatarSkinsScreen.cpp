#include "game/customise/AvatarSkinsScreen.h"
#include "engine/ui/controls.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/customise/ListControllers.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PlayerManager.h"
#include "game/store/PurchaseDialogService.h"
#include "game/ui/UIManager.h"

COMPONENT(AvatarSkinsScreen)
void AvatarSkinsScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(closeButton, skins, buttonClickSound, chosenSound);
}

void AvatarSkinsScreen::Awake() {
    UIScreen::Awake();
    if (closeButton) closeButton->onClick.Add(this, &AvatarSkinsScreen::OnCloseClicked);
    skins->Initialize(gameObject->GetOrAddComponent<PurchaseDialogService>());
    skins->OnWorn.Add(this, &AvatarSkinsScreen::OnWorn);
}

void AvatarSkinsScreen::OnShow() {
    UIScreen::OnShow();
    auto* profile = PlayerManager::Instance.get();
    const CharacterVisualsSO* visuals = profile ? CharacterAssetLoader::Load(profile->GetSelectedCharacterData()) : nullptr;
    if (visuals) skins->Build(visuals->skins, profile->SelectedCharacterSkin());
}

void AvatarSkinsScreen::OnWorn() { PlaySfx(chosenSound.get()); }

void AvatarSkinsScreen::OnCloseClicked() {
    PlaySfx(buttonClickSound.get());
    if (auto* screens = UIManager::Instance.get()) screens->Back();
}

void AvatarSkinsScreen::OnClose(const ScreenArgs&) { SaveProfile(); }
