#include "game/ads/AdRewardConfigSO.h"

ASSET(AdRewardConfigSO)
void AdRewardConfigSO::Describe(Fields& f) { FIELDS(placements); }
void AdPlacementConfig::Describe(Fields& f) {
    FIELDS(placement, enabled, preloadOnStartup, maxAdsPerDay, cooldownMinutes, minScoreRequired, minPlayTimeSeconds, rewardConfigs);
}

const AdPlacementConfig* AdRewardConfigSO::GetPlacement(const std::string& placementId) const {
    for (auto& p : placements) if (p.PlacementId() == placementId) return &p;
    return nullptr;
}

bool AdRewardConfigSO::IsPlacementEnabled(const std::string& placementId) const {
    auto* placement = GetPlacement(placementId);
    return placement && placement->enabled;
}

std::vector<std::string> AdRewardConfigSO::GetPreloadPlacements() const {
    std::vector<std::string> ids;
    for (auto& p : placements) if (p.enabled && p.preloadOnStartup && !p.PlacementId().empty()) ids.push_back(p.PlacementId());
    return ids;
}

std::vector<std::string> AdRewardConfigSO::GetAllPlacementIds() const {
    std::vector<std::string> ids;
    for (auto& p : placements) if (!p.PlacementId().empty()) ids.push_back(p.PlacementId());
    return ids;
}

std::vector<GrantedReward> AdRewardConfigSO::EnumerateRewards(const std::string& placementId, int baseValue) const {
    std::vector<GrantedReward> rewards;
    auto* placement = GetPlacement(placementId);
    if (placement) for (auto& config : placement->rewardConfigs) if (config) std::ranges::copy(config->EnumerateRewards(baseValue), std::back_inserter(rewards));
    for (auto& reward : rewards) reward.SourceId = placementId;
    return rewards;
}
