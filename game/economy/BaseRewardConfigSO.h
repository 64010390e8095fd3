// What products, ads and achievements pay, as assets. Amounts below 1 count as 1.
#pragma once
#include "engine/scene/assets.h"
#include "game/economy/GrantedReward.h"

class CurrencyTypeSO;
class PlaceableItemSO;
class UpgradeDefinitionSO;

RewardKind RewardKindOf(const CurrencyTypeSO* currency);   // coins, gems or a fragment. Any other currency gives None

class BaseRewardConfigSO : public Asset, public IRewardSource {   // EnumerateRewards lists what an ad or achievement pays
public:
    virtual RewardKind Kind() const = 0;                  // None stands for several rewards, or an unknown currency
    virtual std::vector<GrantedReward> Enumerate(const std::string& productId) const = 0;   // lists what a product pays
    virtual void Normalize() {}                           // raises authored amounts to 1
};

class CurrencyRewardConfigSO final : public BaseRewardConfigSO {
public:
    Ref<CurrencyTypeSO> currencyAsset;                    // coins, gems or a fragment; any other pays nothing
    int amount = 1;

    RewardKind Kind() const override;
    std::vector<GrantedReward> Enumerate(const std::string&) const override { return EnumerateRewards(0); }
    std::vector<GrantedReward> EnumerateRewards(int baseValue) const override;
    void Normalize() override { amount = std::max(amount, 1); }
    void Describe(Fields& f);
};

class PlacementRewardConfigSO final : public BaseRewardConfigSO {
public:
    Ref<PlaceableItemSO> placeableItem;
    int amount = 1;

    RewardKind Kind() const override { return RewardKind::Placement; }
    std::vector<GrantedReward> Enumerate(const std::string& productId) const override;
    std::vector<GrantedReward> EnumerateRewards(int baseValue) const override;
    void Normalize() override { amount = std::max(amount, 1); }
    void Describe(Fields& f);
};

class UpgradeRewardConfigSO final : public BaseRewardConfigSO {
public:
    Ref<UpgradeDefinitionSO> definition;
    int levelsGranted = 1;

    std::string GetUpgradeId() const;                     // empty without a definition
    RewardKind Kind() const override { return RewardKind::Upgrade; }
    std::vector<GrantedReward> Enumerate(const std::string&) const override { return EnumerateRewards(0); }
    std::vector<GrantedReward> EnumerateRewards(int baseValue) const override;
    void Normalize() override { levelsGranted = std::max(levelsGranted, 1); }
    void Describe(Fields& f);
};

// Only products take the ads away.
class RemoveAdsRewardConfigSO final : public BaseRewardConfigSO {
public:
    RewardKind Kind() const override { return RewardKind::RemoveAds; }
    std::vector<GrantedReward> Enumerate(const std::string&) const override { return {{.kind = RewardKind::RemoveAds, .amount = 1}}; }
    std::vector<GrantedReward> EnumerateRewards(int) const override { return {}; }
};

// Several rewards of one product.
class CompositeRewardConfigSO final : public BaseRewardConfigSO {
public:
    std::vector<Ref<BaseRewardConfigSO>> items;

    RewardKind Kind() const override { return RewardKind::None; }
    std::vector<GrantedReward> Enumerate(const std::string& productId) const override;
    std::vector<GrantedReward> EnumerateRewards(int) const override { return {}; }
    void Normalize() override;
    void Describe(Fields& f);
};
