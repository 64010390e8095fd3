#include "game/economy/BaseRewardConfigSO.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/economy/UpgradeDefinitionSO.h"

ASSET(CurrencyRewardConfigSO)
ASSET(PlacementRewardConfigSO)
ASSET(UpgradeRewardConfigSO)
ASSET(RemoveAdsRewardConfigSO)
ASSET(CompositeRewardConfigSO)
void CurrencyRewardConfigSO::Describe(Fields& f) { FIELDS(currencyAsset, amount); }
void PlacementRewardConfigSO::Describe(Fields& f) { FIELDS(placeableItem, amount); }
void UpgradeRewardConfigSO::Describe(Fields& f) { FIELDS(definition, levelsGranted); }
void CompositeRewardConfigSO::Describe(Fields& f) { FIELDS(items); }

static int Amount(int baseValue, int authored) { return baseValue > 0 ? baseValue : std::max(authored, 1); }

RewardKind RewardKindOf(const CurrencyTypeSO* currency) {
    if (!currency) return RewardKind::None;
    if (dynamic_cast<const FragmentTypeSO*>(currency)) return RewardKind::Fragment;
    return currency->id == "coin" ? RewardKind::Coins : currency->id == "gem" ? RewardKind::Gems : RewardKind::None;
}

RewardKind CurrencyRewardConfigSO::Kind() const { return RewardKindOf(currencyAsset.get()); }

std::vector<GrantedReward> CurrencyRewardConfigSO::EnumerateRewards(int baseValue) const {
    RewardKind kind = Kind();
    if (kind == RewardKind::None) return {};
    return {{.kind = kind, .amount = Amount(baseValue, amount), .ItemId = kind == RewardKind::Fragment ? currencyAsset->id : ""}};
}

std::vector<GrantedReward> PlacementRewardConfigSO::EnumerateRewards(int baseValue) const {
    if (!placeableItem || placeableItem->itemId.empty()) return {};
    return {{.kind = RewardKind::Placement, .amount = Amount(baseValue, amount), .ItemId = placeableItem->itemId}};
}

std::vector<GrantedReward> PlacementRewardConfigSO::Enumerate(const std::string& productId) const {
    auto rewards = EnumerateRewards(0);
    for (auto& reward : rewards) reward.SourceId = productId;
    return rewards;
}

std::string UpgradeRewardConfigSO::GetUpgradeId() const { return definition ? std::string(Trim(definition->upgradeId)) : ""; }

std::vector<GrantedReward> UpgradeRewardConfigSO::EnumerateRewards(int baseValue) const {
    return {{.kind = RewardKind::Upgrade, .amount = Amount(baseValue, levelsGranted), .ItemId = GetUpgradeId()}};
}

std::vector<GrantedReward> CompositeRewardConfigSO::Enumerate(const std::string& productId) const {
    std::vector<GrantedReward> all;
    for (auto& item : items) if (item) std::ranges::copy(item->Enumerate(productId), std::back_inserter(all));
    return all;
}

void CompositeRewardConfigSO::Normalize() { for (auto& item : items) if (item) item->Normalize(); }
