// A self-contained button that offers coins for an ad: it shows whether an ad is ready, runs it, and has the coins paid.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include <optional>

class AdPlacementIdSO;
class Button;
class Image;
class Text;
enum class AdStatus;
enum class AdType : int;

class RewardedAdButton final : public Component {
public:
    Event<int> OnRewardGranted;                           // the coins, already added to the wallet
    Event<> OnAdStarted, OnAdFailed, OnAdCancelled;

    std::string PlacementId() const;
    AdStatus CurrentStatus() const;
    bool IsReady() const;
    void RefreshState();                                  // ignored while an ad is shown
    void SetPlacement(AdPlacementIdSO* newPlacement);
    void SetRewardAmount(int amount);

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    Routine RefreshNowAndThen();
    void ApplyStatus(AdStatus status);
    int RewardPreview() const;
    void OnClick();
    void ShowAd();
    void HandleReward(int amount);
    void HandleFailure();
    void HandleCancel();
    void EndAd();
    void OnAdComing(const std::string& coming, AdType type);
    void OnAdLoadFailed(const std::string& failed, AdType type, const std::string& error);

    Ref<AdPlacementIdSO> placement;
    int rewardAmount = 100;                               // coins that replace those of the placement. 0 keeps its reward
    Ref<Button> button;                                   // default: the one on the same object
    Ref<Text> buttonText, rewardText, cooldownText;
    Ref<Image> iconImage;
    Ref<GameObject> loadingIndicator, readyIndicator, cooldownOverlay;
    std::string readyTextKey = "WATCH_AD", loadingTextKey = "LOADING", noNetworkTextKey = "NO_NETWORK", dailyLimitTextKey = "DAILY_LIMIT",
                unavailableTextKey = "UNAVAILABLE", askTextKey = "FIND_AD";
    Color readyColor, loadingColor{1, 1, 1, 0.7f}, disabledColor{0.6f, 0.6f, 0.6f, 0.7f}, cooldownColor{1, 0.9f, 0.5f, 0.8f};   // colours of the icon
    bool autoRefresh = true;
    float refreshInterval = 1;                            // seconds of real time, as the button also stands on screens that pause the game
    bool showRewardPreview = true;
    bool useFallbackRewards = true;                       // pays half the coins when there was no ad, or it wasn't watched to its end
    bool useGlobalLoadingOverlay = true;

    std::optional<AdStatus> _lastStatus;                  // the status that is shown now
    bool _canAsk = false;                                 // no ad has come, and nobody looks for one any more, unless the player taps
    RoutineHandle _refreshRoutine;
    bool _isAwaited = false;                              // the player was told that an ad is loading
    bool _isShowingAd = false;
    Subscriptions _heard;
};
