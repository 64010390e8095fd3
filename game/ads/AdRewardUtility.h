// What a placement pays for a watched ad: to show it beforehand, or to hand it out.
#pragma once
#include "game/economy/GrantedReward.h"
#include <vector>

class AdRewardConfigSO;

struct RewardResult {
    std::string placementId;
    std::vector<GrantedReward> rewards;
    std::string reason;                                   // says why there are no rewards
    bool success() const { return !rewards.empty(); }
    int Total(RewardKind kind) const;
    std::string ToString() const;
};

struct AdRewardUtility {
    // A base value above 0 takes the place of the authored amounts.
    static RewardResult Compute(const AdRewardConfigSO* config, const std::string& placementId, int baseValue = 0);
    static RewardResult ComputeAndGrant(const AdRewardConfigSO* config, const std::string& placementId, int baseValue = 0);
};

// Published on the EventBus for each watched ad that paid.
struct AdRewardGrantedEvent {
    struct GrantedItem {
        std::string currencyId;                           // the currency, or whatever else was given
        int amount = 0;
        bool addedToLocal = true;                         // the player has it already
    };
    std::string placementId;
    std::vector<GrantedItem> items;
};
