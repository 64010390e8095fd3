// Passes the events on to an analytics company. Its calls may block, so they are queued and made on a background thread.
#pragma once
#include "game/analytics/IAnalyticsBackend.h"
#include "game/analytics/IAnalyticsProvider.h"
#include <functional>
#include <memory>

class FirebaseAnalyticsProvider final : public IAnalyticsProvider {
public:
    // Creates the company's backend, or returns nullptr if that isn't ready. A phone's build sets this before the game starts.
    static std::function<std::shared_ptr<IAnalyticsBackend>()> CreateBackend;
    static constexpr size_t MostWaiting = 256;            // calls; while a company is stuck, later ones are dropped
    static constexpr float LongestFlush = 0.25f;          // seconds

    ~FirebaseAnalyticsProvider() override;
    std::string ProviderName() const override { return "Firebase"; }
    bool IsEnabled() const override;                      // false once a call has failed
    void Initialize() override;
    void LogEvent(const AnalyticsEvent& event) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;
    void SetUserId(const std::string& userId) override;
    void Flush() override;
private:
    struct Queue;
    std::shared_ptr<Queue> _queue;                        // shared with its thread, which may outlive this object if a call blocks
};
