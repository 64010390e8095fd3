#include "game/customise/CharacterSelectionManager.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/calls.h"
#include "game/customise/ListControllers.h"
#include "game/customise/PreviewController.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PlayerManager.h"
#include "game/store/PurchaseDialogService.h"
#include <algorithm>

COMPONENT(CharacterSelectionManager)

static CharacterData* CharacterAt(int index) {
    const auto all = AvatarListController::Characters();
    return index >= 0 && index < int(all.size()) ? all[size_t(index)] : nullptr;
}

int CharacterSelectionManager::FindSelectedIndex() const {
    auto* profile = PlayerManager::Instance.get();
    const auto all = AvatarListController::Characters();
    const auto found = std::ranges::find(all, profile ? profile->GetSelectedCharacterData() : nullptr);
    return found == all.end() ? 0 : int(found - all.begin());
}

ActionButtonState CharacterSelectionManager::GetActionButtonState() const {
    auto* profile = PlayerManager::Instance.get();
    const CharacterData* character = CharacterAt(_selectedIndex);
    if (!profile || !character) return HiddenButton;
    if (character == profile->GetSelectedCharacterData()) return {.Text = Localize("LABEL_SELECTED"), .Visible = true, .IsSelected = true};
    if (profile->IsUnlocked(character) || character->IsFree()) return {.Text = Localize("LABEL_SELECT"), .Interactable = true, .Visible = true};
    return {.Text = Localize("BTN_BUY"), .Interactable = true, .Visible = true, .Cost = *character};
}

void CharacterSelectionManager::PerformAction() {
    auto* profile = PlayerManager::Instance.get();
    CharacterData* character = CharacterAt(_selectedIndex);
    if (!profile || !character) return;
    if (character == profile->GetSelectedCharacterData()) return HideCarousel();
    if (character->IsFree()) profile->Unlock(character);
    if (profile->IsUnlocked(character)) return SelectCharacter(character);
    if (_purchaseService) _purchaseService->TryPurchaseCharacter(character, [self = Ref(this), character] { if (self) self->SelectCharacter(character); });
}

void CharacterSelectionManager::SelectCharacter(CharacterData* character) {
    if (!PlayerManager::Instance->Select(character)) return;
    AnalyticsManager::LogCharacterSelected(character->characterName, "customization");
    ShowChoice();
}

void CharacterSelectionManager::UpdatePreview() {
    auto* profile = PlayerManager::Instance.get();
    if (profile && previewController && profile->GetSelectedCharacterData())
        previewController->ShowCharacter(profile->GetSelectedCharacterData(), profile->SelectedCharacterSkin());
}

void CharacterSelectionManager::Cheer() { if (previewController) previewController->CheerCharacter(); }

std::vector<Ref<SkinData>> CharacterSelectionManager::SkinsAt(int index) const {
    const CharacterData* character = CharacterAt(index);
    if (!character || !PlayerManager::Instance || !PlayerManager::Instance->IsUnlocked(character)) return {};
    const CharacterVisualsSO* visuals = CharacterAssetLoader::Load(character);
    return visuals ? visuals->skins : std::vector<Ref<SkinData>>();
}
SkinData* CharacterSelectionManager::WornAt(int index) const { return PlayerManager::Instance ? PlayerManager::Instance->WornBy(CharacterAt(index)) : nullptr; }
