#include "game/ads/AdFallbackRewards.h"
#include "engine/base/math.h"
#include "game/ads/AdsManager.h"
#include "game/ads/DailyClaims.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/Note.h"
#include "game/economy/RewardGrantService.h"
#include "game/profile/PlayerManager.h"

static DailyClaims Fallbacks() { return {"ads.fallback.count", "ads.fallback.day", "ads.fallback.lastTime"}; }

bool AdFallbackRewards::IsFallbackAvailable() { return Config::Enabled && GetRemainingFallbacksToday() > 0 && GetCooldownRemaining() <= 0; }
float AdFallbackRewards::GetCooldownRemaining() { return float(Fallbacks().CooldownLeft(Config::CooldownSeconds)); }
int AdFallbackRewards::GetRemainingFallbacksToday() { return std::max(0, Config::MaxFallbacksPerDay - Fallbacks().Today()); }

int AdFallbackRewards::ClaimFallbackReward(int normalReward) {
    if (!IsFallbackAvailable()) return 0;
    Fallbacks().Add();
    int amount = RoundHalfEven(Config::RewardMultiplier * float(normalReward));
    Note("", "[AdFallback] Granted fallback reward: {0} (normal: {1})", amount, normalReward);
    return amount;
}

static void Pay(const std::string& placement, int coins) {
    RewardGrantService::Grant({{.kind = RewardKind::Coins, .amount = coins, .SourceId = placement}});
    if (auto* player = PlayerManager::Instance.get()) player->SavePlayerDataImmediateLocal();   // the claim is already stored: a crash must not lose the coins
    AnalyticsManager::LogCurrencyEarned("coin", coins, "ad_fallback");
}

void AdFallbackRewards::ShowAdWithFallback(const std::string& placement, int normalReward, std::function<void(int)> onRewardGranted, std::function<void()> onNoReward) {
    auto fallBack = [=] {
        int amount = ClaimFallbackReward(normalReward);
        if (amount > 0) Pay(placement, amount);
        if (amount > 0 && onRewardGranted) onRewardGranted(amount);
        if (amount <= 0 && onNoReward) onNoReward();
    };
    auto* ads = AdsManager::Instance.get();
    if (!ads || !ads->IsRewardedReady(placement)) return fallBack();
    ads->ShowRewarded(placement, normalReward).Then(ads, [=](const AdResult& ad) {
        if (!ad.earned) fallBack();
        else if (onRewardGranted) onRewardGranted(ad.coins);
    });
}
