#include "game/ads/AdUIHelper.h"
#include "engine/base/format.h"
#include "game/ads/AdRewardConfigSO.h"
#include "game/ads/AdUIFeedbackHandler.h"
#include "game/ads/AdsManager.h"
#include "game/ads/NetworkChecker.h"

static const struct { const char* key; const char* message; Color button; } Statuses[] = {   // in the order of AdStatus
    {"AD_STATUS_READY", "Watch ad", {1, 1, 1, 1}},
    {"AD_STATUS_LOADING", "Loading...", {1, 1, 1, 0.6f}},
    {"AD_STATUS_NO_NETWORK", "No internet connection", {1, 0.5f, 0.5f, 0.8f}},
    {"AD_STATUS_COOLDOWN", "Available soon", {1, 1, 0.5f, 0.8f}},
    {"AD_STATUS_DAILY_LIMIT", "Come back tomorrow", {0.7f, 0.7f, 0.7f, 0.6f}},
    {"AD_STATUS_UNAVAILABLE", "Unavailable", {0.5f, 0.5f, 0.5f, 0.5f}},
    {"AD_STATUS_DISABLED", "Ads disabled", {0.5f, 0.5f, 0.5f, 0.5f}},
};

std::string AdUIHelper::GetStatusLocKey(AdStatus status) { return Statuses[int(status)].key; }
std::string AdUIHelper::GetStatusMessage(AdStatus status) { return Statuses[int(status)].message; }
Color AdUIHelper::GetButtonColor(AdStatus status) { return Statuses[int(status)].button; }

AdStatus AdUIHelper::GetStatus(const std::string& placement) {
    auto* ads = AdsManager::Instance.get();
    if (!ads) return AdStatus::NotConfigured;
    if (auto* offer = ads->GetPlacementConfig(placement); offer && !offer->enabled) return AdStatus::Disabled;
    if (!NetworkChecker::IsNetworkReachable()) return AdStatus::NoNetwork;
    if (ads->GetRemainingAdsToday(placement) <= 0) return AdStatus::DailyLimitReached;
    if (ads->GetCooldownRemainingSeconds(placement) > 0) return AdStatus::OnCooldown;
    return ads->IsRewardedReady(placement) ? AdStatus::Ready : AdStatus::Loading;
}

void AdUIHelper::ExplainAndFetch(const std::string& placement) {
    const AdStatus status = GetStatus(placement);
    if (auto* told = AdUIFeedbackHandler::Instance.get()) told->ShowStatusFeedback(status);
    if (status == AdStatus::Loading) AdsManager::Instance->LoadRewardedNow(placement);
}

std::string AdUIHelper::GetCooldownText(const std::string& placement) {
    auto* ads = AdsManager::Instance.get();
    int seconds = ads ? ads->GetCooldownRemainingSeconds(placement) : 0;
    return seconds > 0 ? Format("{0}:{1:D2}", seconds / 60, seconds % 60) : "";
}
