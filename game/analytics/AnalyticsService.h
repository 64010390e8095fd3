// Passes the events of AnalyticsManager on to every provider at once. A session lasts from the start of the game until it first
// goes to the background.
#pragma once
#include "engine/scene/assets.h"
#include "engine/scene/component.h"
#include <memory>

class AnalyticsEvent;
class IAnalyticsProvider;

class AnalyticsConfigSO final : public Asset {
public:
    bool EnablePlatformAnalytics = true, EnableFirebase = false;
    bool EnableDebugProvider = false;                     // writes each event to the log
    void Describe(Fields& f);
};

class AnalyticsService final : public Component {
public:
    static inline Ref<AnalyticsService> Instance;

    void Initialize();                                    // called by Awake; later calls do nothing
    bool IsInitialized() const { return _initialized; }
    const std::string& SessionId() const { return _sessionId; }

    void RegisterProvider(std::shared_ptr<IAnalyticsProvider> provider);
    void UnregisterProvider(const std::shared_ptr<IAnalyticsProvider>& provider) { std::erase(_providers, provider); }

    void Log(const AnalyticsEvent& event);                // events before Initialize are dropped
    void SetUserId(const std::string& userId);
    void SetUserProperty(const std::string& name, const std::string& value);
    void Flush();

    void Awake() override;
    void OnApplicationPause(bool paused) override { if (paused) EndSession(); }
    void OnApplicationQuit() override { EndSession(); }
    void Describe(Fields& f);
private:
    template <class Do> void TellAll(Do tell);
    void EndSession();
    void TellLowMemory();

    Ref<AnalyticsConfigSO> config;                        // without one, all providers but the debug one are used
    std::vector<std::shared_ptr<IAnalyticsProvider>> _providers;
    std::string _sessionId;
    double _sessionStartTime = 0;                         // a time of the real clock
    bool _initialized = false, _sessionEndLogged = false;
};
