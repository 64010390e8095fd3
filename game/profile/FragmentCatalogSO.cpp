/*
 * Looks up fragment items in a content asset by id, role or category. Every lookup walks the lists
 * in order and treats an empty search text as no match.
 */
#include "game/profile/FragmentCatalogSO.h"
#include "game/core/ContentList.h"

ASSET(FragmentItemSO)
ASSET(FragmentCatalogSO)
void FragmentItemSO::Describe(Fields& f) { FIELDS(itemId, displayNameKey, icon, category); }
void RoleMapping::Describe(Fields& f) { FIELDS(role, item); }
void FragmentCatalogSO::Describe(Fields& f) { FIELDS(items, roles); }

FragmentItemSO* FragmentCatalogSO::GetById(std::string_view id) const {
    // Without the test for an empty id, an item whose itemId was left blank would be found. If two
    // items share an id, the first wins.
    for (auto& item : items) if (item && !id.empty() && item->itemId == id) return item.get();
    return nullptr;
}

FragmentItemSO* FragmentCatalogSO::GetByRole(std::string_view role) const {
    // A mapping without an item is passed over, so a later one for the same role can still answer.
    for (auto& mapping : roles) if (mapping.item && !role.empty() && EqualsIgnoreCase(mapping.role, role)) return mapping.item.get();
    return nullptr;
}

std::vector<FragmentItemSO*> FragmentCatalogSO::GetByCategory(std::string_view category) const {
    return PresentEntries(items, [&](auto& item) { return !category.empty() && EqualsIgnoreCase(item.category, category); });
}
