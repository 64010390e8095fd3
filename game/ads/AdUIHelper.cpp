#include "game/ads/AdUIHelper.h"
#include "game/ads/AdsManager.h"

static const struct { const char* key; const char* message; } StatusTexts[] = {   // in the order of AdStatus
    {"AD_STATUS_READY", "Watch ad"},
    {"AD_STATUS_LOADING", "Loading..."},
    {"AD_STATUS_NO_NETWORK", "No internet connection"},
    {"AD_STATUS_COOLDOWN", "Available soon"},
    {"AD_STATUS_DAILY_LIMIT", "Come back tomorrow"},
    {"AD_STATUS_UNAVAILABLE", "Unavailable"},
    {"AD_STATUS_DISABLED", "Ads disabled"},
};

std::string AdUIHelper::GetStatusLocKey(AdStatus status) { return StatusTexts[int(status)].key; }
std::string AdUIHelper::GetStatusMessage(AdStatus status) { return StatusTexts[int(status)].message; }

AdStatus AdUIHelper::GetStatus(const std::string& placement) {
    auto* ads = AdsManager::Instance.get();
    if (!ads) return AdStatus::NotConfigured;
    if (ads->GetRemainingAdsToday(placement) <= 0) return AdStatus::DailyLimitReached;
    if (ads->GetCooldownRemainingSeconds(placement) > 0) return AdStatus::OnCooldown;
    return ads->IsRewardedReady(placement) ? AdStatus::Ready : AdStatus::Loading;
}
