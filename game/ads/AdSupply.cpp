#include "game/ads/AdSupply.h"
#include "engine/base/format.h"
#include "engine/platform/device.h"
#include "engine/scene/component.h"
#include "game/ads/AdErrorTracker.h"
#include "game/ads/AdPlacementIdSO.h"
#include "game/ads/ConsentManager.h"
#include "game/ads/NetworkChecker.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/SoundManager.h"

namespace {
constexpr int MaxLoadRetries = 3, MaxFailures = 5;
// Seconds of real time, as ads are needed most where the game is paused.
constexpr float RetryDelayBase = 2, NetworkCheckInterval = 5;
constexpr float LoadTimeLimit = 15;
constexpr float ShowTimeLimit = 60;                       // phones pause the game during an ad, and that time doesn't count
}

void AdUnitConfig::Describe(Fields& f) { FIELDS(placement, androidAdUnitId, iosAdUnitId, testAdUnitId); }

void AdSupply::Load(const std::string& placement, AdType type, bool asked) {
    Slot& slot = _slots[placement];
    slot.asked = asked || (slot.loading && slot.asked);
    if (asked) slot.retries = 0;
    if (slot.loading || slot.showing) return Logger::LogInfo("[AdSupply] '" + placement + "' is already loading or on the screen", Tags::Ads);
    _runner->StopRoutine(slot.fetching);                  // it may be waiting to retry
    slot.ad.reset();
    slot.fetching = _runner->StartRoutine(Fetch(placement, type, slot));
}

Routine AdSupply::Fetch(std::string placement, AdType type, Slot& slot) {
    for (;;) {
        if (!NetworkChecker::IsNetworkReachable()) {
            Logger::LogWarning("[AdSupply] No network connection, '" + placement + "' has to wait", Tags::Ads);
            OnAdLoadSkippedNoNetwork(placement, type);
            while (!NetworkChecker::IsNetworkReachable()) co_await RealSeconds{NetworkCheckInterval};
        }
        if (!slot.asked && AdErrorTracker::ShouldSkipLoading(placement, MaxFailures)) {
            Logger::LogWarning("[AdSupply] Skipping '" + placement + "' load due to repeated failures", Tags::Ads);
            co_return;
        }

        slot.loading = true;
        AdErrorTracker::RecordLoadAttempt(placement);
        OnAdLoadStarted(placement, type);
        auto* consent = ConsentManager::Instance.get();
        Answer<AdLoad> load = _service->Load({placement, GetAdUnitId(placement), type, !consent || consent->HasPersonalizedAdsConsent()});
        co_await load.Within(LoadTimeLimit);
        slot.loading = false;

        if (load.Arrived() && load->ad) {
            slot.ad = load->ad;
            slot.retries = 0;
            AdErrorTracker::RecordLoadSuccess(placement);
            OnAdLoaded(placement, type);
            co_return;
        }
        const std::string error = load.Arrived() ? load->error : "Timed out";
        Logger::LogWarning("[AdSupply] '" + placement + "' failed to load: " + error, Tags::Ads);
        AdErrorTracker::RecordLoadFailure(placement, error);
        AnalyticsManager::LogAdRewardFailed(placement, EnumName(type), error);
        OnAdLoadFailed(placement, type, error);

        if (slot.retries == MaxLoadRetries) co_return;
        const float delay = RetryDelayBase * float(1 << slot.retries++);
        Note(Tags::Ads, "[AdSupply] Retrying '{0}' in {1}s (attempt {2}/{3})", placement, delay, slot.retries, MaxLoadRetries);
        co_await RealSeconds{delay};
    }
}

void AdSupply::StopLoading() {
    for (auto& [placement, slot] : _slots) {
        _runner->StopRoutine(slot.fetching);
        slot.loading = false;
    }
}

std::string AdSupply::GetAdUnitId(const std::string& placement) const {
    for (auto& unit : _units) {
        if (!unit.placement || !EqualsIgnoreCase(unit.placement->placementId, placement)) continue;
        const std::string& id = Device::system == "iOS" ? unit.iosAdUnitId : unit.androidAdUnitId;
        if (!id.empty()) return id;
    }
    Logger::LogWarning("[AdSupply] No ad unit configured for placement: " + placement);
    return "";
}

bool AdSupply::IsFetching(const std::string& placement) const {
    auto found = _slots.find(placement);
    return found != _slots.end() && (found->second.loading || found->second.fetching);
}

bool AdSupply::IsReady(const std::string& placement) const {
    auto found = _slots.find(placement);
    return found != _slots.end() && !found->second.showing && found->second.ad && found->second.ad->CanShow();
}

Answer<AdClosed> AdSupply::Show(const std::string& placement, AdType type) {
    AdErrorTracker::RecordShowAttempt(placement);
    if (!IsReady(placement)) {
        Logger::LogWarning("[AdSupply] '" + placement + "' not ready", Tags::Ads);
        Load(placement, type);
        Answer<AdClosed> none;
        none.Give({.error = "Not ready"});
        return none;
    }
    Slot& slot = _slots[placement];
    slot.showing = true;
    AdErrorTracker::RecordShowSuccess(placement);
    if (type == AdType::Interstitial) AnalyticsManager::LogAdInterstitialShown(placement);
    OnAdShown(placement, type);
    if (auto* sound = SoundManager::Instance.get()) sound->SetSilent(true);
    Answer<AdClosed> closed = slot.ad->Show();
    closed.GiveAfter(ShowTimeLimit, {.error = "Timed out"});
    closed.Then(this, [this, placement, type, &slot](const AdClosed& how) {
        slot.showing = false;
        slot.ad.reset();                                  // each is shown once
        if (auto* sound = SoundManager::Instance.get()) sound->SetSilent(false);
        if (!how.error.empty()) Logger::LogWarning("[AdSupply] '" + placement + "' failed to show: " + how.error, Tags::Ads);
        if (how.revenue > 0) OnAdPaid(placement, type, how.revenue, how.currency);
        if (how.earned && type == AdType::Rewarded) {
            AdErrorTracker::RecordRewardGranted(placement);
            AnalyticsManager::LogAdRewardCompleted(placement, "rewarded");
            OnRewardEarned(placement, how.rewardType, how.rewardAmount);
        }
        OnAdClosed(placement, type);
        if (_reloads) Load(placement, type);
    });
    return closed;
}
