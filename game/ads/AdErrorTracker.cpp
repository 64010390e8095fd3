#include "game/ads/AdErrorTracker.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/base/time.h"

static constexpr double SkipTime = 5 * 60;                // seconds

AdErrorCategory AdErrorTracker::CategorizeError(const std::string& message) {
    using enum AdErrorCategory;
    static constexpr std::pair<const char*, AdErrorCategory> signs[] = {   // the first one that is found counts
        {"no fill", NoFill}, {"no ad", NoFill}, {"empty", NoFill},
        {"network", NoNetwork}, {"internet", NoNetwork}, {"connection", NoNetwork},
        {"timeout", Timeout}, {"timed out", Timeout},
        {"invalid", InvalidRequest}, {"bad request", InvalidRequest},
        {"server", ServerError}, {"500", ServerError}, {"503", ServerError},
        {"not initialized", AppNotInitialized}, {"init", AppNotInitialized},
        {"expired", AdExpired}, {"stale", AdExpired},
        {"internal", InternalError}};
    const std::string text = ToLower(message);
    for (auto& [sign, category] : signs) if (text.find(sign) != text.npos) return category;
    return Unknown;
}

void AdErrorTracker::RecordLoadAttempt(const std::string& placement) {
    AdMetrics& m = _metrics[placement];
    m.LoadAttempts++;
    m.LastLoadAttempt = Time::utc;
}

void AdErrorTracker::RecordLoadSuccess(const std::string& placement) {
    AdMetrics& m = _metrics[placement];
    m.LoadSuccesses++;
    m.LastSuccess = Time::utc;
    m.LastError.clear();
    m.LastErrorCategory = AdErrorCategory::Unknown;
}

void AdErrorTracker::RecordLoadFailure(const std::string& placement, const std::string& message) {
    AdMetrics& m = _metrics[placement];
    m.LoadFailures++;
    m.LastError = message;
    m.LastErrorCategory = CategorizeError(message);
}

const AdMetrics* AdErrorTracker::GetMetrics(const std::string& placement) {
    auto found = _metrics.find(placement);
    return found == _metrics.end() ? nullptr : &found->second;
}

bool AdErrorTracker::ShouldSkipLoading(const std::string& placement, int maxFailures) {
    const AdMetrics* m = GetMetrics(placement);
    return m && m->LoadFailures - m->LoadSuccesses >= maxFailures && std::abs(Time::utc - m->LastLoadAttempt) < SkipTime;
}

std::string AdErrorTracker::GetDebugSummary() {
    std::string all = "=== Ad Metrics Summary ===\n";
    for (auto& [placement, m] : _metrics) {
        all += Format("[{0}]\n  Load: {1}/{2} ({3:F1}%)\n  Show: {4}/{5}\n  Rewards: {6}\n",
            placement, m.LoadSuccesses, m.LoadAttempts, m.FillRate(), m.ShowSuccesses, m.ShowAttempts, m.RewardsGranted);
        if (!m.LastError.empty()) all += Format("  LastError: [{0}] {1}\n", EnumName(m.LastErrorCategory), m.LastError);
    }
    return all;
}
