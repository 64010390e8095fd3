// Hands the events on to an analytics company, whose calls may take long: they wait in a queue, and a thread makes them.
#pragma once
#include "game/analytics/IAnalyticsBackend.h"
#include "game/analytics/IAnalyticsProvider.h"
#include <functional>
#include <memory>

class FirebaseAnalyticsProvider final : public IAnalyticsProvider {
public:
    // A phone's build puts its company here before the game starts. One that isn't ready gives nothing.
    static std::function<std::shared_ptr<IAnalyticsBackend>()> Company;
    static constexpr size_t MostWaiting = 256;            // calls; while a company is stuck, later ones are dropped
    static constexpr float LongestFlush = 0.25f;          // seconds

    ~FirebaseAnalyticsProvider() override;
    std::string ProviderName() const override { return "Firebase"; }
    bool IsEnabled() const override;                      // until a call fails
    void Initialize() override;
    void LogEvent(const AnalyticsEvent& event) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;
    void SetUserId(const std::string& userId) override;
    void Flush() override;
private:
    struct Queue;
    std::shared_ptr<Queue> _queue;                        // its thread's as well, which may be stuck for longer than the game runs
};
