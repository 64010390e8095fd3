// Tells whoever counts it what players do. Without a listener it only goes into the log.
#pragma once
#include "engine/base/event.h"
#include "game/analytics/AnalyticsEvent.h"

class AnalyticsManager {
public:
    static void LogAdRewardCompleted(const std::string& placement, const std::string& adType);
    static void LogAdRewardFailed(const std::string& placement, const std::string& adType, const std::string& error = "");
    static void LogAdRewardGranted(const std::string& placement, const std::string& rewardSummary = "");
    static void LogAdInterstitialShown(const std::string& placement);
    static void LogCurrencyEarned(const std::string& currencyType, int amount, const std::string& source, int newBalance = -1);   // -1: unknown

    static inline Event<const AnalyticsEvent&> OnEvent;
};
