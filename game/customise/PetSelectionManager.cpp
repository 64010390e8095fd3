#include "game/customise/PetSelectionManager.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/customise/EntityItemPanel.h"
#include "game/customise/HatchCeremonyScreen.h"
#include "game/customise/ListControllers.h"
#include "game/customise/PreviewController.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PetVisualsSO.h"
#include "game/profile/PlayerManager.h"
#include "game/store/PurchaseDialogService.h"
#include "game/ui/ScreenNames.h"

COMPONENT(PetSelectionManager)
void PetSelectionManager::Describe(Fields& f) {
    EntitySelection::Describe(f);
    FIELDS(evolvedSound, evolvedEffect);
}

// ---- the state of each pet ----

namespace {
enum class PetState { Owned, WithoutEgg, ForSale, Incubating, Ready };

PetData* PetAt(int index) {
    const auto pets = GameManager::Content().Pets();
    return index >= 0 && index < int(pets.size()) ? pets[size_t(index)] : nullptr;
}

const EggDefinitionSO* FindEgg(std::string_view eggId) { return PlayerManager::Instance->FindEggDefinition(eggId); }

PetState StateOf(const PetData& pet) {
    auto& profile = *PlayerManager::Instance;
    if (profile.IsUnlocked(&pet)) return PetState::Owned;
    if (!pet.egg) return PetState::WithoutEgg;
    if (!profile.PetProgress().GetEgg(pet.egg->eggId)) return PetState::ForSale;
    return profile.PetProgress().IsReadyToHatch(pet.egg->eggId, FindEgg) ? PetState::Ready : PetState::Incubating;
}
bool IsWithPlayer(const PetData& pet) {
    auto& profile = *PlayerManager::Instance;
    if (profile.IsUnlocked(&pet)) return !profile.HasActiveEgg() && profile.GetSelectedPetData() == &pet;   // no pet runs along while an egg is carried
    return pet.egg && profile.HasActiveEgg() && FindEgg(profile.SelectedEggId()) == pet.egg;
}
}

int PetSelectionManager::FindSelectedIndex() const {
    for (int i = 0; PlayerManager::Instance && PetAt(i); i++) if (IsWithPlayer(*PetAt(i))) return i;
    return 0;
}

// ---- the large button ----

ActionButtonState PetSelectionManager::GetActionButtonState() const {
    const PetData* pet = PetAt(_selectedIndex);
    if (!pet || !PlayerManager::Instance) return HiddenButton;
    const PetState state = StateOf(*pet);
    if (state == PetState::Ready) {
        const Price price = pet->egg->HatchPrice();
        return {.Text = Localize("BTN_HATCH"), .SubText = price.IsFree() ? "" : price.GetFormattedPrice(), .Interactable = true, .Visible = true, .Cost = price};
    }
    if (state == PetState::ForSale) {
        const Price price = pet->egg->HatchPrice();
        return {.Text = Localize("BTN_BUY"), .SubText = price.GetFormattedPrice(), .Interactable = true, .Visible = true, .Cost = price};
    }
    if (IsWithPlayer(*pet)) return {.Text = Localize("LABEL_SELECTED"), .Visible = true, .IsSelected = true};
    return {.Text = Localize(state == PetState::WithoutEgg ? "BTN_BUY" : "LABEL_SELECT"), .Interactable = true, .Visible = true};
}

void PetSelectionManager::PerformAction() {
    PetData* pet = PetAt(_selectedIndex);
    if (!pet || !PlayerManager::Instance) return;
    switch (StateOf(*pet)) {
        case PetState::Owned: return IsWithPlayer(*pet) ? HideCarousel() : SelectPet(pet);
        case PetState::Incubating: return IsWithPlayer(*pet) ? HideCarousel() : SelectEgg(pet);
        case PetState::Ready: return TryHatchEgg(pet);
        case PetState::ForSale:                           // a bought egg is also selected
            if (_purchaseService) _purchaseService->TryPurchaseEgg(pet, [self = Ref(this), pet = Ref(pet)] { if (self) self->SelectEgg(pet.get()); });
            return;
        case PetState::WithoutEgg: return;
    }
}

void PetSelectionManager::SelectPet(PetData* pet) { if (PlayerManager::Instance->Select(pet)) ShowChoice(); }
void PetSelectionManager::SelectEgg(PetData* pet) { if (PlayerManager::Instance->SelectEgg(pet->egg->eggId)) ShowChoice(); }

// ---- hatching ----

void PetSelectionManager::TryHatchEgg(PetData* pet) {
    const Price price = pet->egg->HatchPrice();
    if (price.IsFree()) return Hatch(pet);
    if (!_purchaseService || !_purchaseService->CanPay(price)) return;
    _purchaseService->ShowHatchConfirmation(pet->egg.get(), [self = Ref(this), pet = Ref(pet)] { if (self) self->Hatch(pet.get()); });
}

// Everything is done and saved before the ceremony begins, as that may be interrupted.
void PetSelectionManager::Hatch(PetData* pet) {
    auto& profile = *PlayerManager::Instance;
    const auto unlock = [&](const std::string& petId) {
        profile.UnlockPet(petId);
        profile.SelectPet(petId);                         // instead of its egg
    };
    const Ref<EggDefinitionSO> egg = pet->egg;
    const Price price = egg->HatchPrice();
    if (profile.Trade(price, [&] { return profile.PetProgress().Hatch(egg->eggId, FindEgg, unlock); }) != TradeResult::Done) {
        if (_purchaseService) _purchaseService->NotifyPurchaseFailed("Transaction failed");
        return;
    }
    price.TellSpent(egg->eggId, "hatching");
    ShowScreen(ScreenNames::HatchCeremony, HatchCeremonyArgs{.Egg = egg, .Pet = pet, .OnComplete = [self = Ref(this)] { if (self) self->ShowChoice(); }});
}

// ---- the preview ----

void PetSelectionManager::UpdatePreview() {
    auto* profile = PlayerManager::Instance.get();
    if (!profile || !previewController) return;
    const EggDefinitionSO* egg = profile->HasActiveEgg() ? FindEgg(profile->SelectedEggId()) : nullptr;
    if (egg) previewController->ShowEgg(egg);
    else if (const PetData* pet = profile->GetSelectedPetData()) previewController->ShowPet(pet, profile->SelectedPetSkin());
}

void PetSelectionManager::Cheer() { if (previewController) previewController->CheerPet(); }

std::vector<Ref<SkinData>> PetSelectionManager::SkinsAt(int index) const {
    const PetData* pet = PetAt(index);
    if (!pet || !PlayerManager::Instance || !PlayerManager::Instance->IsUnlocked(pet)) return {};
    const PetVisualsSO* visuals = PetAssetLoader::Load(pet);
    return visuals ? visuals->skins : std::vector<Ref<SkinData>>();
}
SkinData* PetSelectionManager::WornAt(int index) const { return PlayerManager::Instance ? PlayerManager::Instance->WornBy(PetAt(index)) : nullptr; }

void PetSelectionManager::OnEntityClicked(int index) {
    EntitySelection::OnEntityClicked(index);
    PetData* pet = PetAt(index);
    if (pet && PlayerManager::Instance && StateOf(*pet) == PetState::Ready) return TryHatchEgg(pet);   // a tap on a ready egg hatches it
    OnEvolveButtonClicked(index);
}

void PetSelectionManager::OnEvolveButtonClicked(int index) {
    PetData* pet = PetAt(index);
    if (!pet || !pet->evolution || !_purchaseService) return;
    _purchaseService->ShowPetEvolutionPanel(pet, [self = Ref(this), index] { if (self) self->ShowEvolved(index); });
}

void PetSelectionManager::ShowEvolved(int index) {
    RefreshList();
    PlaySfx(evolvedSound.get());
    EntityItemPanel* card = listController->PanelOf(index);
    if (!card) return;
    card->Cheer();
    PlayEffect(evolvedEffect.get(), card->gameObject);
}
