#include "game/economy/PlaceableItemSO.h"
#include "game/core/ContentList.h"

ASSET(PlaceableItemSO)
ASSET(PlaceableCatalogSO)
void PlaceableItemSO::Describe(Fields& f) { FIELDS(itemId, prefab, icon, previewTint); }
void PlaceableCatalogSO::Describe(Fields& f) { FIELDS(items); }

PlaceableItemSO* PlaceableCatalogSO::GetById(std::string_view itemId) const { return FindEntry(items, &PlaceableItemSO::itemId, itemId); }
