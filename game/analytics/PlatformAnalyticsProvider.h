// Placeholder for the phone's own analytics, which this game doesn't use: it is never enabled.
#pragma once
#include "game/analytics/IAnalyticsProvider.h"
#include "game/core/Logger.h"

class PlatformAnalyticsProvider final : public IAnalyticsProvider {
public:
    std::string ProviderName() const override { return "PlatformAnalytics"; }
    bool IsEnabled() const override { return false; }
    void Initialize() override { Logger::LogInfo("[Analytics:Platform] The platform analytics package is not installed; the provider is disabled"); }
    void LogEvent(const AnalyticsEvent&) override {}
    void SetUserProperty(const std::string&, const std::string&) override {}
    void SetUserId(const std::string&) override {}
    void Flush() override {}
};
