#include "game/customise/AvatarSkinsScreen.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/customise/ListControllers.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PlayerManager.h"
#include "game/store/PurchaseDialogService.h"

COMPONENT(AvatarSkinsScreen)
void AvatarSkinsScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(skins, buttonClickSound, chosenSound);
}

void AvatarSkinsScreen::Awake() {
    AnimatedUIScreen::Awake();
    skins->Initialize(gameObject->GetOrAddComponent<PurchaseDialogService>());
    skins->OnWorn.Add(this, &AvatarSkinsScreen::OnWorn);
}

void AvatarSkinsScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    ShowSkins();
}

void AvatarSkinsScreen::ShowSkins() {
    auto* profile = PlayerManager::Instance.get();
    const CharacterVisualsSO* visuals = profile ? CharacterAssetLoader::Load(profile->GetSelectedCharacterData()) : nullptr;
    if (visuals) skins->Build(visuals->skins, profile->SelectedCharacterSkin());
}

void AvatarSkinsScreen::OnWorn() { PlaySfx(chosenSound.get()); }

void AvatarSkinsScreen::OnCloseClicked() {
    PlaySfx(buttonClickSound.get());
    AnimatedUIScreen::OnCloseClicked();
}

void AvatarSkinsScreen::OnClose(const ScreenArgs&) { SaveProfile(); }
