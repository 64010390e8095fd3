// The products of the store. Each is found by its id, and by that of the upgrade it raises, both case-insensitive.
#pragma once
#include "engine/base/event.h"
#include "game/core/IgnoreCase.h"
#include "game/store/ProductEntry.h"
#include <functional>
#include <map>
#include <memory>

class ShopTagSO;

// A product as it is authored.
class ProductEntrySO final : public Asset {
public:
    std::string id, localizationKey, descriptionKey;
    Ref<Sprite> icon;
    std::vector<Ref<ShopTagSO>> tags;
    Ref<BaseRewardConfigSO> rewardConfig;
    Ref<BasePricingSO> pricingProfile;

    ProductEntry ToProductEntry() const;
    void Describe(Fields& f);
};

// The catalogue's content at one moment: later changes don't affect it.
struct ProductCatalogSnapshot {
    int Version = 0;                                      // grows with each product that is added or removed
    std::vector<std::shared_ptr<ProductEntry>> Products;  // in the order of the catalogue
    std::map<std::string, std::shared_ptr<ProductEntry>, IgnoreCase> ById;
};

class ProductCatalogSO final : public Asset {
public:
    const std::vector<std::shared_ptr<ProductEntry>>& Products() const { return Built().Products; }
    ProductEntry* Get(std::string_view id) const;         // nullptr when there is none; it lasts until the catalogue changes
    std::string GetLocalizedName(const std::string& id) const;   // the id itself when there is none
    std::vector<ProductEntry*> WhereReward(RewardKind kind) const;
    std::vector<ProductEntry*> AllUpgrades() const { return WhereReward(RewardKind::Upgrade); }
    std::vector<ProductEntry*> Filter(const std::function<bool(const ProductEntry&)>& wanted) const;
    ProductCatalogSnapshot CreateRuntimeSnapshot() const { return Built(); }
    int Version() const { return _built.Version; }

    // ---- as authored ----
    const std::vector<Ref<ProductEntrySO>>& ProductAssets() const { return productAssets; }
    ProductEntrySO* GetAsset(std::string_view id) const;  // nullptr when there is none
    int GetIndex(std::string_view id) const;              // -1 when there is none

    // ---- changes ----
    bool TryAddProduct(ProductEntrySO* asset, std::string& error);   // its id is trimmed, and has to be new
    bool RemoveProduct(std::string_view id);
    void SortById(bool ascending);
    void InvalidateLookup() { _isBuilt = false; }         // after a product asset was changed
    Event<int> OnCatalogVersionChanged;

    void OnValidate() override;
    void Describe(Fields& f);
private:
    const ProductCatalogSnapshot& Built() const;
    void Changed();

    std::vector<Ref<ProductEntrySO>> productAssets;
    mutable ProductCatalogSnapshot _built;                // rebuilt on the first access after a change
    mutable bool _isBuilt = false;
};
