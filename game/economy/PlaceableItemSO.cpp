#include "game/economy/PlaceableItemSO.h"
#include "game/core/ContentList.h"
#include "game/core/Logger.h"
#include "game/economy/PlaceableInventory.h"

ASSET(PlaceableItemSO)
ASSET(PlaceableCatalogSO)
void PlaceableItemSO::Describe(Fields& f) { FIELDS(itemId, prefab, icon, previewTint); }
void PlaceableCatalogSO::Describe(Fields& f) { FIELDS(items); }

int PlaceableItemSO::GetOwnedCount() const { return PlaceableInventory::OfPlayer ? PlaceableInventory::OfPlayer->GetCount(itemId) : 0; }

PlaceableItemSO* PlaceableCatalogSO::GetById(std::string_view itemId) const { return FindEntry(items, &PlaceableItemSO::itemId, itemId); }
std::vector<PlaceableItemSO*> PlaceableCatalogSO::GetAll() const { return PresentEntries(items); }

void PlaceableCatalogSO::OnValidate() {
    for (size_t i = 0; i < items.size(); i++)
        if (items[i] && Contains(items[i]->itemId) && IndexOfEntry(items, &PlaceableItemSO::itemId, items[i]->itemId) != int(i))
            Logger::LogWarning("[PlaceableCatalog] Duplicate itemId: " + items[i]->itemId);
}
