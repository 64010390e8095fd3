// Stands in for an analytics company: writes the events to a file beside the saved game, one per line, for developers to read.
// It can also fail, be slow or block, as real ones do.
#pragma once
#include "game/analytics/IAnalyticsBackend.h"
#include "game/core/ServiceMood.h"
#include <atomic>

class LocalAnalyticsBackend final : public IAnalyticsBackend {
public:
    static constexpr const char* FileName = "analytics.log";
    static constexpr size_t MostBytes = 128 * 1024;       // a full file becomes FileName.previous, in place of the one before

    static inline std::atomic<ServiceMood> mood = ServiceMood::Answers;   // Silent: calls block until it changes
    static inline std::atomic<float> delay = 0;           // seconds that each call takes

    LocalAnalyticsBackend();
    void SetCollectionEnabled(bool) override { Behave(); }
    void LogEvent(const AnalyticsEvent& event, const std::tm& when) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;
    void SetUserId(const std::string& userId) override;
private:
    void Behave() const;
    void Write(const std::string& line);
    const std::string _path;
};
