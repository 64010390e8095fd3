#include "game/analytics/DebugAnalyticsProvider.h"
#include "engine/base/format.h"
#include "game/core/Logger.h"

static void Say(const std::string& what) { Logger::LogInfo("[Analytics:Debug] " + what); }

void DebugAnalyticsProvider::Initialize() {
    _isEnabled = true;
    Say("Initialized");
}

void DebugAnalyticsProvider::LogEvent(const AnalyticsEvent& event) {
    std::string all;
    for (auto& p : event.Parameters) all += (all.empty() ? "" : ", ") + Format("<color=#aaaaaa>{0}</color>=<color=#ffff88>{1}</color>", p.name, p.ValueText());
    Say(Format("<color=#88ff88>{0}</color>", event.EventName) + (all.empty() ? "" : " { " + all + " }"));
}

void DebugAnalyticsProvider::SetUserProperty(const std::string& name, const std::string& value) {
    Say(Format("UserProperty: <color=#aaaaaa>{0}</color>=<color=#88ffff>{1}</color>", name, value));
}
void DebugAnalyticsProvider::SetUserId(const std::string& userId) { Say(Format("UserId: <color=#88ffff>{0}</color>", userId)); }
