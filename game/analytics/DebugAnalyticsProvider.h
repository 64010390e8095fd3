// Writes each event to the log for developers, with colour tags for consoles that support them.
#pragma once
#include "game/analytics/IAnalyticsProvider.h"

class DebugAnalyticsProvider final : public IAnalyticsProvider {
public:
    std::string ProviderName() const override { return "Debug"; }
    bool IsEnabled() const override { return _isEnabled; }
    void Initialize() override;
    void LogEvent(const AnalyticsEvent& event) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;
    void SetUserId(const std::string& userId) override;
    void Flush() override {}
private:
    bool _isEnabled = false;
};
