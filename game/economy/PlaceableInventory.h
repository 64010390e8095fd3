// How many of each placeable item the player has, by case-insensitive id.
#pragma once
#include "engine/base/event.h"
#include "game/core/IgnoreCase.h"
#include <map>

class PlaceableItemSO;
struct PlaceableEntry;

class PlaceableInventory : public Thing {
public:
    static inline Ref<PlaceableInventory> OfPlayer;       // empty before there is a profile
    using Counts = std::map<std::string, int, IgnoreCase>;   // it has no entries of 0

    int GetCount(std::string_view placeableId) const;
    int GetCount(const PlaceableItemSO* item) const;
    bool HasAmount(std::string_view placeableId, int amount) const { return GetCount(placeableId) >= amount; }
    bool HasAmount(const PlaceableItemSO* item, int amount) const { return item && GetCount(item) >= amount; }
    bool CanUse(std::string_view placeableId) const { return GetCount(placeableId) > 0; }
    bool CanUse(const PlaceableItemSO* item) const { return GetCount(item) > 0; }
    const Counts& GetAll() const { return _owned; }
    const Counts& GetOwned() const { return _owned; }     // the same, as there are no entries of 0
    Counts GetSnapshot() const { return _owned; }         // a copy, which later changes leave alone

    void Add(std::string_view placeableId, int amount = 1);
    void Add(const PlaceableItemSO* item, int amount = 1);
    void Set(std::string_view placeableId, int amount);
    bool TryUse(std::string_view placeableId);            // takes one away, or returns false if there is none
    bool TryUse(const PlaceableItemSO* item);

    Event<const std::string&, int, int> OnPlaceableChanged;   // id, new count, change
    Event<const std::string&> OnPlaceableUsed;

    // ---- without announcing anything ----
    void Reset();
    void LoadFromEntries(const std::vector<PlaceableEntry>& entries);   // replaces all counts
    std::vector<PlaceableEntry> GetEntries() const;
    std::string GetDebugSummary() const;
private:
    void Store(const std::string& id, int count);
    Counts _owned;
};
