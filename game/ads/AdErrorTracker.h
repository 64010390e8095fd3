// Counts loaded, failed and shown ads per placement since the game started, and tells when one has failed too often to be loaded again.
#pragma once
#include "engine/base/describe.h"
#include <map>

ENUM(AdErrorCategory, Unknown, NoNetwork, NoFill, Timeout, InvalidRequest, ServerError, AppNotInitialized, AdExpired, InternalError)

struct AdMetrics {
    int LoadAttempts = 0, LoadSuccesses = 0, LoadFailures = 0, ShowAttempts = 0, ShowSuccesses = 0, RewardsGranted = 0;
    double LastLoadAttempt = 0, LastSuccess = 0;          // UTC
    std::string LastError;                                // it is kept until an ad loads
    AdErrorCategory LastErrorCategory = AdErrorCategory::Unknown;

    float SuccessRate() const { return LoadAttempts > 0 ? float(LoadSuccesses) / float(LoadAttempts) : 0; }
    float FillRate() const { return SuccessRate() * 100; }   // in per cent
};

class AdErrorTracker {
public:
    static AdErrorCategory CategorizeError(const std::string& message);

    static void RecordLoadAttempt(const std::string& placement);
    static void RecordLoadSuccess(const std::string& placement);
    static void RecordLoadFailure(const std::string& placement, const std::string& message);
    static void RecordShowAttempt(const std::string& placement) { _metrics[placement].ShowAttempts++; }
    static void RecordShowSuccess(const std::string& placement) { _metrics[placement].ShowSuccesses++; }
    static void RecordRewardGranted(const std::string& placement) { _metrics[placement].RewardsGranted++; }

    static const AdMetrics* GetMetrics(const std::string& placement);   // nullptr when nothing was recorded
    static const std::map<std::string, AdMetrics>& GetAllMetrics() { return _metrics; }
    static void ResetMetrics() { _metrics.clear(); }
    // True if failures outnumber successes by maxFailures, until five minutes after the last attempt.
    static bool ShouldSkipLoading(const std::string& placement, int maxFailures);
    static std::string GetDebugSummary();

private:
    static inline std::map<std::string, AdMetrics> _metrics;
};
