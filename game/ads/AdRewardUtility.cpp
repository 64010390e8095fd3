#include "game/ads/AdRewardUtility.h"
#include "engine/base/format.h"
#include "game/ads/AdRewardConfigSO.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/EventBus.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/Saturate.h"
#include "game/economy/RewardGrantService.h"

int RewardResult::Total(RewardKind kind) const {
    int total = 0;
    for (auto& reward : rewards) if (reward.kind == kind) total = SaturatingAdd(total, reward.amount);
    return total;
}

std::string RewardResult::ToString() const {
    return success() ? Format("RewardResult(success {0} rewards placement={1})", rewards.size(), placementId)
                     : Format("RewardResult(fail placement={0} reason={1})", placementId, reason);
}

RewardResult AdRewardUtility::Compute(const AdRewardConfigSO* config, const std::string& placementId, int baseValue) {
    if (!config) return {placementId, {}, "Config null"};
    RewardResult result{placementId, config->EnumerateRewards(placementId, baseValue), ""};
    if (!result.success()) result.reason = "Brak dodatnich pozycji";
    return result;
}

RewardResult AdRewardUtility::ComputeAndGrant(const AdRewardConfigSO* config, const std::string& placementId, int baseValue) {
    RewardResult result = Compute(config, placementId, baseValue);
    if (!result.success()) {
        Logger::LogWarning(Format("[AdReward] Compute failed: {0} (placement={1})", result.reason, placementId), Tags::Ads);
        return result;
    }
    RewardGrantService::Grant(result.rewards);
    int coins = result.Total(RewardKind::Coins), gems = result.Total(RewardKind::Gems), upgrades = result.Total(RewardKind::Upgrade);
    Note(Tags::Ads, "[AdReward] Granted coins={0} gems={1} upgrades={2} (placement={3})", coins, gems, upgrades, placementId);
    AnalyticsManager::LogAdRewardGranted(placementId, Format("coins={0},gems={1},upgrades={2}", coins, gems, upgrades));
    AdRewardGrantedEvent granted{placementId, {}};
    for (auto& reward : result.rewards) granted.items.push_back({reward.GetId(), reward.amount});
    EventBus::Instance().Publish(granted);
    return result;
}
