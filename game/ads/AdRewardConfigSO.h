// The placements: where in the game an ad can be watched, how often, and after which runs.
#pragma once
#include "game/ads/AdPlacementIdSO.h"
#include "game/economy/BaseRewardConfigSO.h"

struct AdPlacementConfig {
    Ref<AdPlacementIdSO> placement;
    bool enabled = true;                                  // no: this ad can't be watched
    bool preloadOnStartup = true;
    int maxAdsPerDay = 5;                                 // 0: no limit
    float cooldownMinutes = 5;                            // 0: none
    int minScoreRequired = 0;                             // the ad is offered after a run with at least this score. See also minPlayTimeSeconds
    float minPlayTimeSeconds = 0;                         // a run of this length is enough, too. Set both or neither: a 0 is always reached
    std::vector<Ref<BaseRewardConfigSO>> rewardConfigs;   // what a watched ad pays. If empty, the ad doesn't count against the limits
    std::string PlacementId() const { return placement ? placement->placementId : ""; }
    void Describe(Fields& f);
};

class AdRewardConfigSO final : public Asset {
public:
    std::vector<AdPlacementConfig> placements;

    const AdPlacementConfig* GetPlacement(const std::string& placementId) const;   // the first of that id, or nullptr
    bool IsPlacementEnabled(const std::string& placementId) const;
    std::vector<std::string> GetPreloadPlacements() const;
    std::vector<std::string> GetAllPlacementIds() const;
    std::vector<GrantedReward> EnumerateRewards(const std::string& placementId, int baseValue) const;
    void Describe(Fields& f);
};
