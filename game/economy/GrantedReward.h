// One reward on its way to the player: RewardGrantService::Grant() hands it out.
#pragma once
#include "engine/base/text.h"
#include <vector>

enum class RewardKind { None, Coins, Gems, Fragment, Placement, RemoveAds, Upgrade };

// "coins", "remove_ads"... as analytics and summaries name a kind; empty for None.
constexpr const char* IdOf(RewardKind kind) {
    constexpr const char* ids[] = {"", "coins", "gems", "fragment", "placement", "remove_ads", "upgrade"};
    return ids[int(kind)];
}

struct GrantedReward {
    RewardKind kind = RewardKind::None;
    int amount = 0;
    std::string SourceId;                                 // the product or ad placement that gave the reward
    std::string ItemId;                                   // the id of the fragment, placeable or upgrade

    std::string GetId() const {                           // for logs: the first that isn't blank
        for (const std::string& id : {std::string(IdOf(kind)), ItemId, SourceId}) if (!Trim(id).empty()) return id;
        return "";
    }
};

// Something that pays rewards.
class IRewardSource {
public:
    virtual ~IRewardSource() = default;
    // A base value above 0 replaces the authored amount, unless there are several.
    virtual std::vector<GrantedReward> EnumerateRewards(int baseValue) const = 0;
};
