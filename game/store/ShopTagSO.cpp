#include "game/store/ShopTagSO.h"
#include "engine/base/text.h"
#include <algorithm>

ASSET(ShopTagSO)
void ShopTagSO::Describe(Fields& f) { FIELDS(tagId, localizationKey, icon, tagColor); }

void ShopTagSO::OnValidate() {
    if (tagId.empty()) {
        tagId = ToLower(name);
        std::ranges::replace(tagId, ' ', '_');
    }
    if (!localizationKey.empty()) return;
    localizationKey = "SHOP_TAG_" + tagId;
    for (char& c : localizationKey) if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
}
