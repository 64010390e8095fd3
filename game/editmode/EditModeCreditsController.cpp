#include "game/editmode/EditModeCreditsController.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/Note.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"

EditModeCreditsController::EditModeCreditsController() {
    if (auto* owned = PlaceableInventory::OfPlayer.get()) _heard.Add(owned->OnPlaceableChanged, this, &EditModeCreditsController::OnPlaceableChanged);
}

void EditModeCreditsController::SetCatalog(PlaceableCatalogSO* catalog) { _catalog = catalog; }

PlaceableCatalogSO* EditModeCreditsController::Catalog() const {
    return _catalog ? _catalog.get() : GameManager::Content().placeableCatalog.get();
}

int EditModeCreditsController::GetCredits(const std::string& placementId) const {
    auto* owned = PlaceableInventory::OfPlayer.get();
    return owned ? owned->GetCount(placementId) : 0;
}

int EditModeCreditsController::UsedThisRun(const std::string& placementId) const {
    auto used = _usedThisRun.find(placementId);
    return used == _usedThisRun.end() ? 0 : used->second;
}

void EditModeCreditsController::AddCredits(const std::string& placementId, int amount) {
    auto* owned = PlaceableInventory::OfPlayer.get();
    if (amount <= 0 || !owned) return;
    owned->Add(placementId, amount);
    Note("", "[EditMode] Added {0} credits for '{1}'. Total={2}", amount, placementId, GetCredits(placementId));
}

void EditModeCreditsController::AddCredits(int) {
    Logger::LogWarning("[EditModeCreditsController] AddCredits(int) is deprecated. Use PlaceableInventory.Add()");
}

bool EditModeCreditsController::TryConsume(const std::string& placementId, int amount, bool consumeOnPlace) {
    if (amount <= 0 || placementId.empty()) return true;
    if (GetCredits(placementId) < amount) return false;
    if (!consumeOnPlace) return true;
    for (int i = 0; i < amount; i++) PlaceableInventory::OfPlayer->TryUse(placementId);
    _usedThisRun[placementId] += amount;
    Note("", "[EditMode] Consumed {0}x '{1}'. Remaining={2}", amount, placementId, GetCredits(placementId));
    return true;
}

void EditModeCreditsController::IncrementPlaced() {
    _placedThisRun++;
    OnChanged("", RemainingPlacements());
}

void EditModeCreditsController::Reset() {
    _placedThisRun = 0;
    _usedThisRun.clear();
    OnChanged("", RemainingPlacements());
}

void EditModeCreditsController::OnPlaceableChanged(const std::string& id, int count, int) {
    auto* catalog = Catalog();
    if (catalog && catalog->GetById(id)) OnChanged(id, count);
}
