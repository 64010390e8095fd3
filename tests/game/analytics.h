// A fake analytics provider: it records what the game sends, and can fail.
#pragma once
#include "engine/scene/assets.h"
#include "engine/scene/object.h"
#include "game/analytics/AnalyticsService.h"
#include "game/analytics/IAnalyticsProvider.h"

struct FakeProvider final : IAnalyticsProvider {
    std::vector<AnalyticsEvent> events;
    std::string calls;                                    // all calls but events
    bool enabled = true, failsToStart = false, fails = false;

    std::string ProviderName() const override { return "Fake"; }
    bool IsEnabled() const override { return enabled; }
    void Initialize() override { calls += "start "; if (failsToStart) throw std::runtime_error("on purpose"); }
    void LogEvent(const AnalyticsEvent& event) override {
        if (fails) throw std::runtime_error("on purpose");
        events.push_back(event);
    }
    void SetUserProperty(const std::string& name, const std::string& value) override { calls += name + "=" + value + " "; }
    void SetUserId(const std::string& userId) override { calls += userId + " "; }
    void Flush() override { calls += "flush "; if (fails) throw std::runtime_error("on purpose"); }
};

struct WithAnalytics {
    AnalyticsService& service = Make();
    std::shared_ptr<FakeProvider> provider = std::make_shared<FakeProvider>();
    WithAnalytics() { service.RegisterProvider(provider); }

    std::string Names() const { return Told([](auto& event) { return event.EventName + " "; }); }
    std::string All() const { return Told([](auto& event) { return event.ToString() + "\n"; }); }
private:
    template <class Say> std::string Told(Say say) const {
        std::string all;
        for (auto& event : provider->events) all += say(event);
        return all;
    }
    static AnalyticsService& Make() {
        static constexpr auto text = "test-analytics { AnalyticsService { config: AnalyticsConfigSO {} } }";
        if (!Assets::Find<Template>("test-analytics")) Assets::LoadText(text, "test-analytics.txt");
        return *Instantiate(Assets::Find<Template>("test-analytics"))->GetComponent<AnalyticsService>();
    }
};
