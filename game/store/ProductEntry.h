// A product as the store offers it: what it gives, what it costs, and who may buy it. ProductCatalogSO makes them.
#pragma once
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/economy/BaseRewardConfigSO.h"
#include <functional>
#include <optional>

class BasePricingSO;
struct ProductEntry;

// A lower price for a while, both ends included.
struct SaleWindow {
    int saleSoftPrice = 0;                                // 0 or less: no sale
    int64_t startTicks = 0, endTicks = 0;                 // UTC, 100 ns each since the year 1; 0 or less: open
    std::string badgeKey;                                 // the key of the badge's text

    bool IsActive(double utc = Time::utc) const;
    int GetSalePrice(int basePrice, double utc = Time::utc) const;   // -1 without a sale; never above a base price
};

struct PurchaseConditions {
    int minPlayerLevel = 0;
    bool requiresNoAds = false;
    std::string requiresProductId;                        // a product that the player has to own already

    using Owns = std::function<bool(const std::string& productId)>;
    bool IsConfigured() const { return minPlayerLevel != 0 || requiresNoAds || !Trim(requiresProductId).empty(); }
    bool Check(int playerLevel, bool hasNoAds, const Owns& ownsProduct, const ProductEntry* entry, int currentUpgradeLevel) const;
};

// The next level of an upgrade, as the store offers it.
struct UpgradeInfo {
    int nextLevel = 0, cap = 0;                           // a cap of 0 means that there is none
    bool canUpgrade = false;
    int price = 0;
    std::string description;
};

// A product as the store's list shows it.
struct ProductInfo {
    enum class CurrencyType { None, Coins, Gems };
    Ref<Sprite> icon;
    std::string itemName;
    int price = 0;
    std::string iapProductId;                             // the product's id in the catalogue
    CurrencyType currency = CurrencyType::None;
    int originalPrice = 0;                                // before a sale
    bool onSale = false;
    int discountPercent = 0;
    std::string itemId;
};

std::string UpgradeName(std::string_view upgradeId);      // the name of the product that raises the upgrade. Without one, it is made from the id

struct ProductEntry {
    std::string id, localizationKey, descriptionKey;
    Ref<Sprite> icon;
    std::string itemId;
    std::string analyticsCategory;
    std::vector<std::string> tags;
    Ref<BaseRewardConfigSO> rewardConfig;
    Ref<UpgradeDefinitionSO> upgradeDefinition;           // the upgrade that it raises
    Ref<BasePricingSO> pricingProfile;
    std::optional<SaleWindow> sale;
    int minPlayerLevel = 0;
    bool requiresNoAds = false;
    std::string requiresProductId;
    PurchaseConditions purchaseConditions;                // when configured, they replace the three above

    // ---- what it gives ----
    RewardKind GetEffectiveRewardKind() const { return rewardConfig ? rewardConfig->Kind() : RewardKind::None; }
    bool IsUpgrade() const { return GetEffectiveRewardKind() == RewardKind::Upgrade; }
    bool IsCurrency() const { return GetEffectiveRewardKind() == RewardKind::Coins || GetEffectiveRewardKind() == RewardKind::Gems; }
    bool IsPlacement() const { return GetEffectiveRewardKind() == RewardKind::Placement; }
    std::vector<GrantedReward> EnumerateRewards() const { return rewardConfig ? rewardConfig->Enumerate(id) : std::vector<GrantedReward>(); }
    int RewardAmount() const;                             // coins and gems together
    std::vector<GrantedReward> ExtraRewards() const;      // all rewards but the main one
    std::string GetGain() const;                          // "+10" or "+20% coins per upgrade"; empty when it can't be said that shortly
    void NormalizeForAdd() { if (rewardConfig) rewardConfig->Normalize(); }

    // ---- what it costs ----
    CurrencyTypeSO* Currency() const;                     // nullptr without one
    std::string CurrencyId() const;
    bool IsSoft() const { return Currency(); }            // true if it is paid for with a currency of the game
    bool IsCoins() const;
    bool IsGems() const;
    int SoftPrice() const;                                // the price of level 1, without a sale
    int GetCost(int level, double utc = Time::utc) const; // the price with the sale. 0 without a pricing profile
    int GetEffectiveSoftPriceForLevel(int level, double utc = Time::utc) const { return IsSoft() ? GetCost(level, utc) : 0; }
    int GetEffectiveSoftPrice(double utc = Time::utc) const { return GetEffectiveSoftPriceForLevel(1, utc); }
    bool IsOnSaleNow(double utc = Time::utc) const { return IsSoft() && sale && sale->IsActive(utc); }
    int GetDiscountPercent(double utc = Time::utc) const; // 1 to 100 while a sale makes it cheaper, else 0
    std::string CurrentPrice() const;                     // the price with the picture of its currency. Empty without a price
    std::string StrikePrice() const;                      // the price before the sale. Empty without a sale

    // ---- the upgrade that it raises ----
    std::string GetUpgradeKindId() const;                 // empty when it raises none
    int GetUpgradeCap() const;                            // 0: none
    int GetUpgradeLevel() const;                          // the level that the player has
    bool IsMaxed() const { return IsUpgrade() && GetUpgradeCap() > 0 && GetUpgradeLevel() >= GetUpgradeCap(); }
    int GetUpgradeNextPrice(int currentLevel) const;
    std::string GetUpgradeNextDescription(int currentLevel) const;   // empty when it is no upgrade
    UpgradeInfo GetNextUpgrade(int currentLevel) const;
    std::string GetEffectPerLevel() const;                // "+20% coins per upgrade"; empty when it is no upgrade
    std::string GetAnalyticsKey() const;

    // ---- who may buy it ----
    bool CanPurchase(int playerLevel, bool hasNoAds, const PurchaseConditions::Owns& ownsProduct, int currentUpgradeLevel) const {
        const PurchaseConditions needs = purchaseConditions.IsConfigured() ? purchaseConditions : PurchaseConditions{minPlayerLevel, requiresNoAds, requiresProductId};
        return needs.Check(playerLevel, hasNoAds, ownsProduct, this, currentUpgradeLevel);
    }

    // ---- its texts; `strict` logs a missing one ----
    bool HasLocalizationKey() const { return !Trim(localizationKey).empty(); }
    std::string GetLocalizedName(bool strict) const;      // the id when there is no text for it
    std::string GetLocalizedDescription(bool strict) const;   // the name when there is none
    std::string GetDisplayName() const { return GetLocalizedName(false); }
    std::string GetDisplayDescription() const { return GetLocalizedDescription(false); }
};
