// The screens' access to ads: tells whether the ad of a placement can be watched, and shows it. A watched ad is claimed here,
// once, so that it pays also when the screen that offered it has gone.
#pragma once
#include "engine/scene/answer.h"
#include "engine/scene/component.h"

class AdRewardConfigSO;
class AdSupply;
class IAdsService;
struct AdPlacementConfig;
struct AdUnitConfig;

struct AdResult {
    bool earned = false;                                  // the ad was watched to its end
    bool failed = false;                                  // the ad could not be shown. If `earned` is false as well, the player closed it early
    int coins = 0;                                        // the reward, already added to the wallet
};

class AdsManager final : public Component {
public:
    static inline Ref<AdsManager> Instance;

    // Asks for the player's consent first. Without a service the game's own ads are shown.
    void InitializeAds(std::shared_ptr<IAdsService> service = nullptr);

    // ---- ads; without a placement, the first one that is ready ----
    void LoadRewarded(const std::string& placement);
    void PrepareRewarded(const std::string& placement);   // the same, but keeps an ad that is loaded already: the next one may not come
    void LoadRewardedNow(const std::string& placement);   // the player is waiting for it: earlier failures don't count
    bool IsFetching(const std::string& placement) const;
    void LoadRewarded();
    bool IsRewardedReady(const std::string& placement) const;
    bool IsRewardedReady() const { return !ReadyPlacement().empty(); }
    // Always arrives. An amount above 0 replaces the placement's own coins, but not if it also gives something else.
    Answer<AdResult> ShowRewarded(const std::string& placement, int amount = 0);
    Answer<AdResult> ShowRewarded() { return ShowRewarded(ReadyPlacement()); }
    void LoadInterstitial();
    bool IsInterstitialReady() const;
    Answer<AdResult> ShowInterstitial();                  // this kind of ad earns nothing

    // ---- how often ----
    const AdRewardConfigSO* AdRewardConfig() const { return adRewardConfig.get(); }
    const AdPlacementConfig* GetPlacementConfig(const std::string& placementId) const;
    int GetMenuRewardPreviewCoins(const std::string& placementId) const;   // the coins that a watched ad will pay
    bool CanWatchMenuAd(const std::string& placementId) const;
    int GetDailyCount(const std::string& placementId) const;
    int GetRemainingAdsToday(const std::string& placementId) const;
    int GetCooldownRemainingSeconds(const std::string& placementId) const;
    double GetLastAdTimeSeconds(const std::string& placementId) const;   // UTC; 0 if there was none
    void ResetAllAdLimits();

    std::string GetDebugInfo() const;
    void LogDebugInfo() const;

    AdsManager();
    ~AdsManager() override;
    void Awake() override;
    void OnDisable() override;
    void Describe(Fields& f);

private:
    void StartSupply(std::shared_ptr<IAdsService> service);
    std::string ReadyPlacement() const;
    int Claim(const std::string& placementId, int amount);   // returns the coins that it has paid

    Ref<AdRewardConfigSO> adRewardConfig;
    std::vector<AdUnitConfig> adUnits;
    std::vector<std::string> testDeviceIds;               // the advertising company's ids of phones that get test ads only
    bool preloadOnStartup = true, autoReloadAfterShow = true;
    std::unique_ptr<AdSupply> _supply;                    // empty before the ads have started
};
