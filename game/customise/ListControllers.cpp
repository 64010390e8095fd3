#include "game/customise/ListControllers.h"
#include "engine/base/format.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/ContentList.h"
#include "game/core/calls.h"
#include "game/profile/CharacterData.h"
#include "game/profile/EntityItemData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/store/PurchaseDialogService.h"

COMPONENT(AvatarListController)
COMPONENT(PetListController)
COMPONENT(SkinListController)

// ---- characters ----

std::vector<CharacterData*> AvatarListController::Characters() { return GameManager::Content().Characters(); }
int AvatarListController::EntityCount() const { return int(Characters().size()); }
EntityItemData AvatarListController::GetEntity(int index) const {
    const CharacterData* character = Characters()[size_t(index)];
    EntityItemData row = *EntityItemData::FromCharacter(character);
    row.isUnlocked = character->IsFree() || PlayerManager::Instance->IsUnlocked(character);
    return row;
}

// ---- pets ----

static std::vector<PetData*> Pets() { return GameManager::Content().Pets(); }
int PetListController::EntityCount() const { return int(Pets().size()); }

static void PopulateProgress(EntityItemData& row, float gone, float required) {
    row.showProgress = true;
    row.progressFill = required > 0 ? Clamp01(gone / required) : 1;
}

EntityItemData PetListController::GetEntity(int index) const {
    const PetData* pet = Pets()[size_t(index)];
    auto& profile = *PlayerManager::Instance;
    const PetProgressManager& progress = profile.PetProgress();
    if (!profile.IsUnlocked(pet) && pet->egg) {
        EntityItemData row = *EntityItemData::FromPetEgg(pet);
        const OwnedEggEntry* egg = progress.GetEgg(row.eggId);
        row.isUnlocked = egg || row.IsFree();
        if (!egg) return row;
        PopulateProgress(row, egg->progress, pet->egg->Tier().hatchDistance);
        row.progressText = Format("{0}%", RoundHalfEven(row.progressFill * 100));
        return row;
    }

    EntityItemData row = *EntityItemData::FromPet(pet);
    row.isUnlocked = profile.IsUnlocked(pet);
    const int stage = progress.GetStage(pet->petName);
    if (!row.isUnlocked || !pet->evolution || stage >= pet->evolution->MaxStageIndex()) return row;
    const int xp = progress.GetXP(pet->petName), required = pet->Tier().GetEvolutionDistance(stage + 1);
    PopulateProgress(row, float(xp), float(required));
    row.hasEvolution = true;
    row.isEvolutionReady = required > 0 && xp >= required;
    row.progressText = Format("{0}/{1} {2}", std::min(xp, required), required, Localize("PET_EVOLUTION_XP_LABEL", "XP"));
    return row;
}

// ---- skins ----

void SkinListController::Initialize(PurchaseDialogService* purchaseService) {
    _purchaseService = purchaseService;
    OnPanelClicked.Add(this, &SkinListController::OnSkinClicked);
    OnSelectionChanged.Add(this, &SkinListController::OnSkinSelected);
}

void SkinListController::Build(std::vector<Ref<SkinData>> skins, const SkinData* worn) {
    _skins = std::move(skins);
    EntityListControllerBase::Build(worn ? IndexOfEntry(_skins, &SkinData::SkinName, worn->SkinName()) : 0);
}

void SkinListController::OnSkinClicked(int index) {
    SkinData* skin = _skins[size_t(index)].get();
    if (PlayerManager::Instance->IsUnlocked(skin)) Wear(skin);
    else _purchaseService->TryPurchaseSkin(skin, [self = Ref(this), skin] { if (self) self->Wear(skin); });
}

void SkinListController::OnSkinSelected(int index) {
    SkinData* skin = EntryAt(_skins, index);
    if (skin && skin != PlayerManager::Instance->SelectedSkin() && PlayerManager::Instance->IsUnlocked(skin)) Wear(skin);
}

void SkinListController::Wear(SkinData* skin) {
    if (!PlayerManager::Instance->Select(skin)) return;
    Refresh();                                            // it may have been bought
    SetSelected(IndexOfEntry(_skins, &SkinData::SkinName, skin->SkinName()));
    OnWorn();
}

EntityItemData SkinListController::GetEntity(int index) const {
    SkinData* skin = _skins[size_t(index)].get();
    EntityItemData row = *EntityItemData::FromSkin(skin);
    row.isUnlocked = PlayerManager::Instance && PlayerManager::Instance->IsUnlocked(skin);
    return row;
}
