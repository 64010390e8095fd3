#include "game/store/ProductCatalogSO.h"
#include "game/core/ContentList.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/store/BasePricingSO.h"
#include "game/store/ShopTagSO.h"

ASSET(ProductEntrySO)
ASSET(ProductCatalogSO)
void ProductEntrySO::Describe(Fields& f) { FIELDS(id, localizationKey, descriptionKey, icon, tags, rewardConfig, pricingProfile); }
void ProductCatalogSO::Describe(Fields& f) { FIELDS(productAssets); }

ProductEntry ProductEntrySO::ToProductEntry() const {
    ProductEntry entry{.id = id, .localizationKey = localizationKey, .descriptionKey = descriptionKey, .icon = icon, .itemId = id,
                       .rewardConfig = rewardConfig, .pricingProfile = pricingProfile};
    for (auto& tag : tags) entry.tags.push_back(tag ? tag->tagId : "");
    if (auto* upgrade = dynamic_cast<UpgradeRewardConfigSO*>(rewardConfig.get())) entry.upgradeDefinition = upgrade->definition;
    return entry;
}

// ---- looking up ----

// Of two products with the same key the first is found.
const ProductCatalogSnapshot& ProductCatalogSO::Built() const {
    if (std::exchange(_isBuilt, true)) return _built;
    _built.Products.clear();
    _built.ById.clear();
    for (auto& asset : productAssets) {
        if (!asset) continue;
        auto& entry = _built.Products.emplace_back(std::make_shared<ProductEntry>(asset->ToProductEntry()));
        std::string upgradeId = entry->upgradeDefinition ? UpgradeDefinitionSO::Normalize(entry->upgradeDefinition->upgradeId) : "";
        for (auto& key : {entry->id, upgradeId}) if (!Trim(key).empty()) _built.ById.emplace(key, entry);
    }
    return _built;
}

ProductEntry* ProductCatalogSO::Get(std::string_view id) const {
    auto& byId = Built().ById;
    auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second.get();
}

ProductEntrySO* ProductCatalogSO::GetAsset(std::string_view id) const { return FindEntry(productAssets, &ProductEntrySO::id, id); }
int ProductCatalogSO::GetIndex(std::string_view id) const { return IndexOfEntry(productAssets, &ProductEntrySO::id, id); }

std::string ProductCatalogSO::GetLocalizedName(const std::string& id) const {
    auto* entry = Get(id);
    return entry ? entry->GetDisplayName() : id;
}

std::vector<ProductEntry*> ProductCatalogSO::Filter(const std::function<bool(const ProductEntry&)>& wanted) const {
    std::vector<ProductEntry*> found;
    for (auto& entry : Products()) if (wanted(*entry)) found.push_back(entry.get());
    return found;
}

std::vector<ProductEntry*> ProductCatalogSO::WhereReward(RewardKind kind) const {
    return Filter([kind](auto& entry) { return kind != RewardKind::None && entry.GetEffectiveRewardKind() == kind; });
}

// ---- changing ----

void ProductCatalogSO::OnValidate() {
    std::erase_if(productAssets, [](auto& asset) { return !asset; });
    InvalidateLookup();
}

void ProductCatalogSO::Changed() {
    _built.Version++;
    InvalidateLookup();
    OnCatalogVersionChanged(_built.Version);
}

bool ProductCatalogSO::TryAddProduct(ProductEntrySO* asset, std::string& error) {
    error.clear();
    if (asset) asset->id = Trim(asset->id);
    if (!asset) error = "Asset null";
    else if (asset->id.empty()) error = "Id empty";
    else if (Get(asset->id)) error = "Duplicate id '" + asset->id + "'";
    if (!error.empty()) return false;
    productAssets.push_back(asset);
    Changed();
    return true;
}

bool ProductCatalogSO::RemoveProduct(std::string_view id) {
    int index = GetIndex(id);
    if (index < 0) return false;
    productAssets.erase(productAssets.begin() + index);
    Changed();
    return true;
}

void ProductCatalogSO::SortById(bool ascending) {
    std::erase_if(productAssets, [](auto& asset) { return !asset; });
    std::ranges::stable_sort(productAssets, IgnoreCase(), [](auto& asset) -> std::string_view { return asset->id; });
    if (!ascending) std::ranges::reverse(productAssets);
    InvalidateLookup();
}
