#include "game/analytics/AnalyticsService.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/platform/device.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/DebugAnalyticsProvider.h"
#include "game/analytics/FirebaseAnalyticsProvider.h"
#include "game/analytics/PlatformAnalyticsProvider.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/SingleInstance.h"
#include <algorithm>

static constexpr size_t SessionIdLength = 16;

ASSET(AnalyticsConfigSO)
void AnalyticsConfigSO::Describe(Fields& f) { FIELDS(EnablePlatformAnalytics, EnableFirebase, EnableDebugProvider); }

COMPONENT(AnalyticsService)
void AnalyticsService::Describe(Fields& f) { FIELDS(config); }

void AnalyticsService::Awake() { if (BecomeInstance(this)) Initialize(); }

static bool Begin(IAnalyticsProvider& provider) {
    try { provider.Initialize(); return true; }
    catch (const std::exception& fault) {
        Logger::LogError("[Analytics] Failed to initialize " + provider.ProviderName() + ": " + fault.what());
        return false;
    }
}

void AnalyticsService::Initialize() {
    if (_initialized) return;
    _sessionId = Random::NewGuid().substr(0, SessionIdLength);
    _sessionStartTime = Time::realtime;
    if (!config || config->EnablePlatformAnalytics) RegisterProvider(std::make_shared<PlatformAnalyticsProvider>());
    if (!config || config->EnableFirebase) RegisterProvider(std::make_shared<FirebaseAnalyticsProvider>());
    if (config && config->EnableDebugProvider) RegisterProvider(std::make_shared<DebugAnalyticsProvider>());
    std::erase_if(_providers, [](auto& provider) { return !Begin(*provider); });
    _initialized = true;
    Device::OnLowMemory.Add(this, &AnalyticsService::TellLowMemory);
    Log(AnalyticsEvent("session_start").With("session_id", _sessionId).With("platform", Device::system).With("app_version", GAME_VERSION));
    Note("", "[Analytics] Initialized with {0} provider(s), session={1}", _providers.size(), _sessionId);
}

void AnalyticsService::RegisterProvider(std::shared_ptr<IAnalyticsProvider> provider) {
    if (!provider || std::ranges::find(_providers, provider) != _providers.end()) return;
    if (!_initialized || Begin(*provider)) _providers.push_back(std::move(provider));
}

void AnalyticsService::Log(const AnalyticsEvent& event) {
    if (!_initialized) return;
    std::erase_if(_providers, [&](auto& provider) {
        try { if (provider->IsEnabled()) provider->LogEvent(event); return false; }
        catch (const std::exception& fault) {
            Logger::LogWarning("[Analytics] " + provider->ProviderName() + " failed to log " + event.EventName + ": " + fault.what());
            return true;
        }
    });
}

// Exceptions are swallowed: a failing provider must not disturb the game.
template <class Do> void AnalyticsService::TellAll(Do tell) {
    for (auto& provider : _providers) try { tell(*provider); } catch (const std::exception&) {}
}
void AnalyticsService::SetUserId(const std::string& userId) { TellAll([&](IAnalyticsProvider& p) { if (p.IsEnabled()) p.SetUserId(userId); }); }
void AnalyticsService::SetUserProperty(const std::string& name, const std::string& value) {
    TellAll([&](IAnalyticsProvider& p) { if (p.IsEnabled()) p.SetUserProperty(name, value); });
}
void AnalyticsService::Flush() { TellAll([](IAnalyticsProvider& p) { p.Flush(); }); }

void AnalyticsService::EndSession() {
    if (!std::exchange(_sessionEndLogged, true))
        Log(AnalyticsEvent("session_end").With("session_id", _sessionId).With("duration", Time::realtime - _sessionStartTime));
    Flush();
}

void AnalyticsService::TellLowMemory() { AnalyticsManager::LogMemoryWarning(); }
