// Receives the analytics events. It is called on the main thread and must not block: one that might needs a queue of its own.
// It is removed if Initialize or LogEvent throws.
#pragma once
#include "game/analytics/AnalyticsEvent.h"

class IAnalyticsProvider {
public:
    virtual ~IAnalyticsProvider() = default;
    virtual std::string ProviderName() const = 0;
    virtual bool IsEnabled() const = 0;                   // decided in Initialize; a disabled one only gets Flush calls
    virtual void Initialize() = 0;
    virtual void LogEvent(const AnalyticsEvent& event) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void Flush() = 0;                             // the phone may stop the process now; only a moment is left
};
