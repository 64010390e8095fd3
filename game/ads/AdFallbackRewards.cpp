#include "game/ads/AdFallbackRewards.h"
#include "engine/base/format.h"
#include "engine/base/math.h"
#include "game/ads/AdsManager.h"
#include "game/ads/DailyClaims.h"
#include "game/core/Logger.h"

static DailyClaims Fallbacks() { return {"ads.fallback.count", "ads.fallback.day", "ads.fallback.lastTime"}; }

bool AdFallbackRewards::IsFallbackAvailable() { return Config::Enabled && GetRemainingFallbacksToday() > 0 && GetCooldownRemaining() <= 0; }
float AdFallbackRewards::GetCooldownRemaining() { return float(Fallbacks().CooldownLeft(Config::CooldownSeconds)); }
int AdFallbackRewards::GetRemainingFallbacksToday() { return std::max(0, Config::MaxFallbacksPerDay - Fallbacks().Today()); }

int AdFallbackRewards::ClaimFallbackReward(int normalReward) {
    if (!IsFallbackAvailable()) return 0;
    Fallbacks().Add();
    int amount = RoundHalfEven(Config::RewardMultiplier * float(normalReward));
    Logger::LogInfo(Format("[AdFallback] Granted fallback reward: {0} (normal: {1})", amount, normalReward));
    return amount;
}

void AdFallbackRewards::ShowAdWithFallback(const std::string& placement, int normalReward, std::function<void(int)> onRewardGranted, std::function<void()> onNoReward) {
    auto fallBack = [=] {
        int amount = ClaimFallbackReward(normalReward);
        if (amount > 0) { if (onRewardGranted) onRewardGranted(amount); }
        else if (onNoReward) onNoReward();
    };
    auto* ads = AdsManager::Instance.get();
    if (!ads || !ads->IsRewardedReady(placement)) return fallBack();
    ads->ShowRewarded(placement).Then(ads, [=](const AdResult& ad) {
        if (!ad.earned) fallBack(); else if (onRewardGranted) onRewardGranted(normalReward);
    });
}
