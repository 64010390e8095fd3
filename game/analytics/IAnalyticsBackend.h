// Where the events of all players are collected: a company's service, or the game's own stand-in. It is called on a background
// thread, so it may block, and throws on failure.
#pragma once
#include "game/analytics/AnalyticsEvent.h"
#include <ctime>

class IAnalyticsBackend {
public:
    virtual ~IAnalyticsBackend() = default;
    virtual void SetCollectionEnabled(bool enabled) = 0;
    virtual void LogEvent(const AnalyticsEvent& event, const std::tm& when) = 0;   // `when` is UTC. None of the event's values is a bool
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
};
