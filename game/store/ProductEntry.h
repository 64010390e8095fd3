// A product as the store offers it: what it gives, what it costs, and who may buy it. ProductCatalogSO makes them.
#pragma once
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/economy/BaseRewardConfigSO.h"

class BasePricingSO;

// A lower price for a while, both ends included.
struct SaleWindow {
    int saleSoftPrice = 0;                                // 0 or less: no sale
    int64_t startTicks = 0, endTicks = 0;                 // UTC, 100 ns each since the year 1; 0 or less: open
    std::string badgeKey;                                 // its text

    bool IsActive(double utc = Time::utc) const;
    int GetSalePrice(int basePrice, double utc = Time::utc) const;   // -1 without a sale; never above a base price
};

struct PurchaseConditions {
    int minPlayerLevel = 0;
    bool requiresNoAds = false;
    std::string requiresProductId;                        // to be owned already
};

struct ProductEntry {
    std::string id, localizationKey, descriptionKey;
    Ref<Sprite> icon;
    std::string itemId;
    std::string analyticsCategory;
    std::vector<std::string> tags;
    Ref<BaseRewardConfigSO> rewardConfig;
    Ref<UpgradeDefinitionSO> upgradeDefinition;           // that it raises
    Ref<BasePricingSO> pricingProfile;
    std::optional<SaleWindow> sale;
    PurchaseConditions purchaseConditions;

    RewardKind GetEffectiveRewardKind() const { return rewardConfig ? rewardConfig->Kind() : RewardKind::None; }
    std::vector<GrantedReward> EnumerateRewards() const { return rewardConfig ? rewardConfig->Enumerate(id) : std::vector<GrantedReward>(); }
    bool IsSoft() const;                                  // paid for with a currency of the game
    int GetCost(int level, double utc = Time::utc) const; // with the sale; 0 without a pricing profile
    std::string CurrentPrice() const;                     // with the picture of its currency; empty without one
    std::string StrikePrice() const;                      // what it cost before the sale; empty without one
    int DiscountPercent(double utc = Time::utc) const;    // 1 to 100 while a sale makes it cheaper, else 0
    std::string GetDisplayName() const;                   // the id when there is no text for it
};
