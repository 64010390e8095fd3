#include "game/ads/AdsManager.h"
#include "engine/base/format.h"
#include "game/ads/AdErrorTracker.h"
#include "game/ads/AdRewardConfigSO.h"
#include "game/ads/AdRewardUtility.h"
#include "game/ads/AdSupply.h"
#include "game/ads/ConsentManager.h"
#include "game/ads/DailyClaims.h"
#include "game/ads/LocalAdsService.h"
#include "game/ads/NetworkChecker.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/Logger.h"
#include "game/core/SingleInstance.h"
#include "game/profile/PlayerManager.h"
#include <algorithm>
#include <climits>

static const std::string InterstitialPlacement = "interstitial_game_over";

COMPONENT(AdsManager)
void AdsManager::Describe(Fields& f) { FIELDS(adRewardConfig, adUnits, testDeviceIds, preloadOnStartup, autoReloadAfterShow); }

AdsManager::AdsManager() = default;
AdsManager::~AdsManager() = default;
void AdsManager::Awake() { BecomeInstance(this); }
void AdsManager::OnDisable() { if (_supply) _supply->StopLoading(); }

// ---- the start ----

void AdsManager::InitializeAds(std::shared_ptr<IAdsService> service) {
    if (!service) service = std::make_shared<LocalAdsService>();
    auto* consent = ConsentManager::Instance.get();
    if (!consent) {
        Logger::LogWarning("[Ads] No ConsentManager found, initializing ads without consent check", Tags::Ads);
        return StartSupply(service);
    }
    consent->RequestConsent().Then(this, [this, service](const std::string& error) {
        if (!error.empty()) Logger::LogWarning("[Ads] Consent error, initializing anyway: " + error, Tags::Ads);
        StartSupply(service);
    });
}

void AdsManager::StartSupply(std::shared_ptr<IAdsService> service) {
    service->UseTestDevices(testDeviceIds);
    _supply = std::make_unique<AdSupply>(this, std::move(service), adUnits, autoReloadAfterShow);
    if (adRewardConfig && preloadOnStartup) for (auto& placement : adRewardConfig->GetPreloadPlacements()) _supply->Load(placement);
    Logger::LogInfo("Ads initialized", Tags::Ads);
}

// ---- ads ----

void AdsManager::LoadRewarded(const std::string& placement) { if (_supply) _supply->Load(placement); }
void AdsManager::PrepareRewarded(const std::string& placement) { if (!IsRewardedReady(placement)) LoadRewarded(placement); }
void AdsManager::LoadRewardedNow(const std::string& placement) { if (_supply) _supply->Load(placement, AdType::Rewarded, true); }
bool AdsManager::IsFetching(const std::string& placement) const { return _supply && _supply->IsFetching(placement); }
bool AdsManager::IsRewardedReady(const std::string& placement) const { return _supply && _supply->IsReady(placement); }

void AdsManager::LoadRewarded() {
    auto placements = adRewardConfig ? adRewardConfig->GetPreloadPlacements() : std::vector<std::string>();
    if (placements.empty()) Logger::LogWarning("[Ads] No rewarded placement configured for default load", Tags::Ads);
    else LoadRewarded(placements[0]);
}

std::string AdsManager::ReadyPlacement() const {
    if (adRewardConfig) for (auto& placement : adRewardConfig->GetAllPlacementIds()) if (IsRewardedReady(placement)) return placement;
    return "";
}

Answer<AdResult> AdsManager::ShowRewarded(const std::string& placement, int amount) {
    Answer<AdResult> result;
    if (!_supply || placement.empty()) result.Give({.failed = true});   // none is ready
    else _supply->Show(placement).Then(this, [this, placement, amount, result](const AdClosed& closed) {
        result.Give({closed.earned, !closed.error.empty(), closed.earned ? Claim(placement, amount) : 0});
    });
    return result;
}

void AdsManager::LoadInterstitial() { if (_supply) _supply->Load(InterstitialPlacement, AdType::Interstitial); }
bool AdsManager::IsInterstitialReady() const { return IsRewardedReady(InterstitialPlacement); }

Answer<AdResult> AdsManager::ShowInterstitial() {
    Answer<AdResult> result;
    if (!_supply) result.Give({.failed = true});
    else _supply->Show(InterstitialPlacement, AdType::Interstitial).Then(this, [result](const AdClosed& closed) {
        result.Give({.failed = !closed.error.empty()});
    });
    return result;
}

// ---- how often ----

static DailyClaims ClaimsOf(const std::string& id) {
    return {Format("ads.{0}.dailyCount", id), Format("ads.{0}.lastDay", id), Format("ads.{0}.lastTime", id)};
}

const AdPlacementConfig* AdsManager::GetPlacementConfig(const std::string& id) const { return adRewardConfig ? adRewardConfig->GetPlacement(id) : nullptr; }
int AdsManager::GetDailyCount(const std::string& id) const { return ClaimsOf(id).Today(); }
double AdsManager::GetLastAdTimeSeconds(const std::string& id) const { return ClaimsOf(id).LastTime(); }

int AdsManager::GetRemainingAdsToday(const std::string& id) const {
    auto* placement = GetPlacementConfig(id);
    return placement && placement->maxAdsPerDay > 0 ? std::max(0, placement->maxAdsPerDay - GetDailyCount(id)) : INT_MAX;
}

int AdsManager::GetCooldownRemainingSeconds(const std::string& id) const {
    auto* placement = GetPlacementConfig(id);
    return placement ? int(std::ceil(ClaimsOf(id).CooldownLeft(placement->cooldownMinutes * 60))) : 0;
}

int AdsManager::GetMenuRewardPreviewCoins(const std::string& id) const {
    if (!adRewardConfig) Logger::LogWarning("[Ads] AdRewardConfig not assigned!", Tags::Ads);
    return AdRewardUtility::Compute(AdRewardConfig(), id).Total(RewardKind::Coins);
}

bool AdsManager::CanWatchMenuAd(const std::string& id) const {
    auto* placement = GetPlacementConfig(id);
    return placement && placement->enabled && GetRemainingAdsToday(id) > 0 && GetCooldownRemainingSeconds(id) == 0;
}

int AdsManager::Claim(const std::string& id, int amount) {
    // Placements without a reward, such as the revive, don't count against the limits.
    if (!CanWatchMenuAd(id) || GetPlacementConfig(id)->rewardConfigs.empty()) return 0;
    const RewardResult own = AdRewardUtility::Compute(AdRewardConfig(), id);
    if (!own.success()) {
        Logger::LogError("[Ads] Failed to grant reward for '" + id + "'", Tags::Ads);
        return 0;
    }
    // The amount stands for coins: it must not replace a number of gems or upgrades.
    if (std::ranges::any_of(own.rewards, [](auto& reward) { return reward.kind != RewardKind::Coins; })) amount = 0;
    ClaimsOf(id).Add();
    int coins = AdRewardUtility::ComputeAndGrant(AdRewardConfig(), id, amount).Total(RewardKind::Coins);
    if (auto* player = PlayerManager::Instance.get()) player->SavePlayerDataImmediateLocal();   // the claim is already stored: a crash must not lose the coins
    if (coins > 0) AnalyticsManager::LogCurrencyEarned("coin", coins, "ad_reward");
    return coins;
}

void AdsManager::ResetAllAdLimits() {
    if (adRewardConfig) for (auto& id : adRewardConfig->GetAllPlacementIds()) ClaimsOf(id).Forget();
    Logger::LogInfo("[Ads] All ad limits and cooldowns reset", Tags::Ads);
}

// ---- for developers ----

std::string AdsManager::GetDebugInfo() const {
    auto* consent = ConsentManager::Instance.get();
    std::string all = Format("=== Ads Debug Info ===\nService: {0}\nAdRewardConfig: {1}\nNetwork: {2}\nConsent: {3}\n\n=== Configured Placements ===\n",
        _supply ? _supply->ServiceName() : "null", adRewardConfig ? "assigned" : "NULL", NetworkChecker::ConnectionType(), consent && consent->CanRequestAds());
    if (!adRewardConfig) all += "No placements configured!\n";
    else for (auto& p : adRewardConfig->placements) {
        const std::string id = p.PlacementId();
        all += Format("[{0}] enabled={1}, ready={2}, canWatch={3}, remaining={4}, cooldown={5}s\n",
            id, p.enabled, IsRewardedReady(id), CanWatchMenuAd(id), GetRemainingAdsToday(id), GetCooldownRemainingSeconds(id));
    }
    return all + "\n" + AdErrorTracker::GetDebugSummary();
}

void AdsManager::LogDebugInfo() const { Logger::LogInfo(GetDebugInfo()); }
