// Hands rewards to the player: of ads, products bought with coins or gems, and achievements.
//
//     RewardGrantService::Grant(config->EnumerateRewards(0)).TotalForKind(RewardKind::Coins)
//
// They go to the player's profile, never to the current run, which pays out its own earnings at the end.
#pragma once
#include "game/core/IgnoreCase.h"
#include "game/economy/GrantedReward.h"
#include <map>
#include <vector>

// What was granted, by kind and, as "upgrade:extra_lives", by item.
struct GrantSummary {
    std::map<std::string, int, IgnoreCase> ByKind;

    int TotalForKind(std::string_view key) const;         // 0 when there is none
    int TotalForKind(RewardKind kind) const { return TotalForKind(IdOf(kind)); }
    std::map<std::string, int, IgnoreCase> GetDetailsForKind(RewardKind kind) const;   // the totals by item id
    void Add(const std::string& key, int amount);
    std::string ToString() const;
};

struct RewardGrantService {
    static GrantSummary Grant(const std::vector<GrantedReward>& rewards);
    static int Owned(const GrantedReward& reward);        // how much of a reward's kind the player has. If a grant doesn't change this, it was refused
};
