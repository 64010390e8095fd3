#include "game/analytics/AnalyticsManager.h"
#include "game/core/Logger.h"

static void Send(const AnalyticsEvent& event) {
    if (Logger::IsInfoEnabled()) Logger::LogInfo("[Analytics] " + event.ToString());
    AnalyticsManager::OnEvent(event);
}

void AnalyticsManager::LogAdRewardCompleted(const std::string& placement, const std::string& adType) {
    Send(AnalyticsEvent("ad_completed").With("ad_placement", placement).With("ad_type", adType));
}
void AnalyticsManager::LogAdRewardFailed(const std::string& placement, const std::string& adType, const std::string& error) {
    Send(AnalyticsEvent("ad_failed").With("ad_placement", placement).With("ad_type", adType).WithIf(!error.empty(), "error_message", error));
}
void AnalyticsManager::LogAdRewardGranted(const std::string& placement, const std::string& rewardSummary) {
    Send(AnalyticsEvent("ad_reward_granted").With("ad_placement", placement).With("ad_type", "rewarded").WithIf(!rewardSummary.empty(), "item_id", rewardSummary));
}
void AnalyticsManager::LogAdInterstitialShown(const std::string& placement) {
    Send(AnalyticsEvent("ad_interstitial_shown").With("ad_placement", placement).With("ad_type", "interstitial"));
}
void AnalyticsManager::LogCurrencyEarned(const std::string& currencyType, int amount, const std::string& source, int newBalance) {
    Send(AnalyticsEvent("currency_earned").With("currency_type", currencyType).With("amount", int64_t(amount)).With("source", source)
        .WithIf(newBalance >= 0, "balance", int64_t(newBalance)));
}
