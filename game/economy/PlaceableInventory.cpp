#include "game/economy/PlaceableInventory.h"
#include "game/core/Note.h"
#include "game/core/Saturate.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/economy/StoredAmounts.h"

int PlaceableInventory::GetCount(std::string_view placeableId) const {
    auto found = _owned.find(placeableId);
    return found == _owned.end() ? 0 : found->second;
}

void PlaceableInventory::Add(std::string_view placeableId, int amount) {
    if (amount <= 0) return;
    Set(placeableId, SaturatingAdd(GetCount(placeableId), amount));
    Note(Tags::Player, "[PlaceableInventory] Added {0}x '{1}'. Now: {2}", amount, placeableId, GetCount(placeableId));
}

void PlaceableInventory::Store(const std::string& id, int count) { if (count > 0) _owned[id] = count; else _owned.erase(id); }

void PlaceableInventory::Set(std::string_view placeableId, int amount) {
    if (Trim(placeableId).empty()) return;
    std::string id(placeableId);
    int previous = GetCount(id), count = std::max(amount, 0);
    if (count == previous) return;
    Store(id, count);
    OnPlaceableChanged(id, count, count - previous);
}

bool PlaceableInventory::TryUse(std::string_view placeableId) {
    std::string id(placeableId);
    int left = GetCount(id) - 1;
    if (left < 0) return false;
    Store(id, left);
    OnPlaceableUsed(id);
    OnPlaceableChanged(id, left, -1);
    Note(Tags::Player, "[PlaceableInventory] Used '{0}'. Remaining: {1}", id, left);
    return true;
}

void PlaceableInventory::Reset() {
    _owned.clear();
    Note(Tags::Player, "[PlaceableInventory] Reset");
}

void PlaceableInventory::LoadFromEntries(const std::vector<PlaceableEntry>& entries) {
    _owned.clear();
    for (auto& e : entries) if (!Trim(e.id).empty() && e.amount > 0) _owned[e.id] = e.amount;
    Note(Tags::Player, "[PlaceableInventory] Loaded {0} placeable types", _owned.size());
}

std::vector<PlaceableEntry> PlaceableInventory::GetEntries() const {
    std::vector<PlaceableEntry> entries;
    for (auto& [id, count] : _owned) entries.push_back({id, count});
    return entries;
}

std::string PlaceableInventory::GetDebugSummary() const {
    std::string text = Format("[PlaceableInventory] {0} types:\n", _owned.size());
    for (auto& [id, count] : _owned) text += Format("  {0}: {1}\n", id, count);
    return text;
}

// ---- by item ----

int PlaceableInventory::GetCount(const PlaceableItemSO* item) const { return item ? GetCount(item->itemId) : 0; }
void PlaceableInventory::Add(const PlaceableItemSO* item, int amount) { if (item) Add(item->itemId, amount); }
bool PlaceableInventory::TryUse(const PlaceableItemSO* item) { return item && TryUse(item->itemId); }
