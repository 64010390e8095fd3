// Hands at once to every provider what the game tells through AnalyticsManager. A session lasts from the start of the game until
// it is put aside for the first time.
#pragma once
#include "engine/scene/assets.h"
#include "engine/scene/component.h"
#include <memory>

class AnalyticsEvent;
class IAnalyticsProvider;

class AnalyticsConfigSO final : public Asset {
public:
    bool EnablePlatformAnalytics = true, EnableFirebase = false;
    bool EnableDebugProvider = false;                     // each event in the log
    void Describe(Fields& f);
};

class AnalyticsService final : public Component {
public:
    static inline Ref<AnalyticsService> Instance;

    void Initialize();                                    // when it is created; later calls do nothing
    bool IsInitialized() const { return _initialized; }
    const std::string& SessionId() const { return _sessionId; }

    void RegisterProvider(std::shared_ptr<IAnalyticsProvider> provider);
    void UnregisterProvider(const std::shared_ptr<IAnalyticsProvider>& provider) { std::erase(_providers, provider); }

    void Log(const AnalyticsEvent& event);                // dropped before the start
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

    Ref<AnalyticsConfigSO> config;                        // none: all but the log
    std::vector<std::shared_ptr<IAnalyticsProvider>> _providers;
    std::string _sessionId;
    double _sessionStartTime = 0;                         // real time
    bool _initialized = false, _sessionEndLogged = false;
};
