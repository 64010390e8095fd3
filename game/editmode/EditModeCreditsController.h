// What the player may spend in the edit mode: a credit is one placeable item that he owns.
#pragma once
#include "engine/base/event.h"
#include "game/core/IgnoreCase.h"
#include <limits>
#include <map>

class PlaceableCatalogSO;

class EditModeCreditsController : public Thing {
public:
    EditModeCreditsController();
    Event<const std::string&, int> OnChanged;             // passes an item and how many are left. Without an item, something was placed

    int GetCredits(const std::string& placementId) const;
    int GetTotalCredits(const std::string& placementId) const { return GetCredits(placementId); }
    int GetRemainingUses(const std::string& placementId) const { return GetCredits(placementId); }
    int RemainingPlacements() const { return std::numeric_limits<int>::max(); }   // a run has no limit of its own
    int PlacedThisRun() const { return _placedThisRun; }
    int UsedThisRun(const std::string& placementId) const;
    void AddCredits(const std::string& placementId, int amount);
    void AddCredits(int amount);                          // deprecated: only logs a warning
    bool CanUse(const std::string& placementId) const { return placementId.empty() || GetCredits(placementId) > 0; }
    bool TryConsume(const std::string& placementId, int amount, bool consumeOnPlace = true);   // without consumeOnPlace, it only says whether there are enough
    void ConsumeForTimeout(const std::string& placementId) { if (!placementId.empty()) TryConsume(placementId, 1); }
    void IncrementPlaced();
    void Reset();                                         // has to be called when a run begins

    void SetCatalog(PlaceableCatalogSO* catalog);
    PlaceableCatalogSO* Catalog() const;                  // the catalogue that was set, or else the game's
private:
    void OnPlaceableChanged(const std::string& id, int count, int change);
    int _placedThisRun = 0;
    std::map<std::string, int, IgnoreCase> _usedThisRun;
    Ref<PlaceableCatalogSO> _catalog;
    Subscriptions _heard;
};
