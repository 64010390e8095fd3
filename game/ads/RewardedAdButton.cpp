#include "game/ads/RewardedAdButton.h"
#include "engine/base/format.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/ads/AdFallbackRewards.h"
#include "game/ads/AdLoadingOverlay.h"
#include "game/ads/AdPlacementIdSO.h"
#include "game/ads/AdSupply.h"
#include "game/ads/AdUIFeedbackHandler.h"
#include "game/ads/AdUIHelper.h"
#include "game/ads/AdsManager.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/calls.h"
#include "game/ui/ToastManager.h"

COMPONENT(RewardedAdButton)
void RewardedAdButton::Describe(Fields& f) {
    FIELDS(placement, rewardAmount, button, buttonText, rewardText, cooldownText, iconImage, loadingIndicator, readyIndicator, cooldownOverlay,
           readyTextKey, loadingTextKey, noNetworkTextKey, dailyLimitTextKey, unavailableTextKey, askTextKey, readyColor, loadingColor, disabledColor, cooldownColor,
           autoRefresh, refreshInterval, showRewardPreview, useFallbackRewards, useGlobalLoadingOverlay);
}

void RewardedAdButton::Awake() {
    if (!button) button = GetComponent<Button>();
    if (button) button->onClick.Add(this, &RewardedAdButton::OnClick);
}

void RewardedAdButton::OnEnable() {
    _lastStatus.reset();
    RefreshState();
    if (autoRefresh) _refreshRoutine = StartRoutine(RefreshNowAndThen());
    _heard.Add(AdSupply::OnAdLoadStarted, this, &RewardedAdButton::OnAdComing);
    _heard.Add(AdSupply::OnAdLoaded, this, &RewardedAdButton::OnAdComing);
    _heard.Add(AdSupply::OnAdLoadFailed, this, &RewardedAdButton::OnAdLoadFailed);
}

void RewardedAdButton::OnDisable() {
    _isAwaited = false;
    StopRoutine(_refreshRoutine);
    _heard.Clear();
}

void RewardedAdButton::OnAdComing(const std::string& coming, AdType) { if (coming == PlacementId()) RefreshState(); }
void RewardedAdButton::OnAdLoadFailed(const std::string& failed, AdType, const std::string&) { if (failed == PlacementId()) RefreshState(); }

// ---- how it looks ----

std::string RewardedAdButton::PlacementId() const { return placement ? placement->placementId : ""; }
AdStatus RewardedAdButton::CurrentStatus() const { return AdUIHelper::GetStatus(PlacementId()); }
bool RewardedAdButton::IsReady() const { return CurrentStatus() == AdStatus::Ready; }

void RewardedAdButton::SetPlacement(AdPlacementIdSO* newPlacement) {
    placement = newPlacement;
    _lastStatus.reset();                                  // it may pay something else
    RefreshState();
}
void RewardedAdButton::SetRewardAmount(int amount) {
    rewardAmount = amount;
    _lastStatus.reset();
    RefreshState();
}

Routine RewardedAdButton::RefreshNowAndThen() {
    for (;;) {
        co_await RealSeconds{refreshInterval};
        RefreshState();
    }
}

void RewardedAdButton::RefreshState() {
    if (_isShowingAd) return;
    const AdStatus status = CurrentStatus();
    const bool couldAsk = std::exchange(_canAsk, status == AdStatus::Loading && !AdsManager::Instance->IsFetching(PlacementId()));
    if (status != _lastStatus || _canAsk != couldAsk) ApplyStatus(status);
    if (status == AdStatus::OnCooldown) SetText(cooldownText, AdUIHelper::GetCooldownText(PlacementId()));
    _isAwaited &= status == AdStatus::Loading;
    if (!_canAsk || !std::exchange(_isAwaited, false)) return;
    if (auto* told = AdUIFeedbackHandler::Instance.get()) told->ShowAdFailed();
}

void RewardedAdButton::ApplyStatus(AdStatus status) {
    _lastStatus = status;
    const bool ready = status == AdStatus::Ready, loading = status == AdStatus::Loading && !_canAsk, cooling = status == AdStatus::OnCooldown;
    const bool offers = ready || _canAsk;
    if (button) button->interactable = offers;
    if (iconImage) iconImage->color = offers ? readyColor : loading ? loadingColor : cooling ? cooldownColor : disabledColor;
    const bool offline = status == AdStatus::NoNetwork, spent = status == AdStatus::DailyLimitReached;
    SetText(buttonText, ready ? Localize(readyTextKey, "Watch Ad") : loading ? Localize(loadingTextKey, "Loading...")
        : _canAsk ? Localize(askTextKey, "Find an ad") : offline ? Localize(noNetworkTextKey, "No Internet") : spent ? Localize(dailyLimitTextKey, "Come back tomorrow")
        : Localize(unavailableTextKey, cooling ? "Wait" : "Unavailable"));
    if (loadingIndicator) loadingIndicator->SetActive(loading);
    if (readyIndicator) readyIndicator->SetActive(offers);
    if (cooldownOverlay) cooldownOverlay->SetActive(cooling);
    if (!showRewardPreview || !rewardText) return;
    const int coins = RewardPreview();
    rewardText->text = coins > 0 ? Format("+{0}", coins) : "";
    rewardText->gameObject->SetActive(offers && coins > 0);
}

int RewardedAdButton::RewardPreview() const {
    if (rewardAmount > 0) return rewardAmount;
    auto* ads = AdsManager::Instance.get();
    return ads ? ads->GetMenuRewardPreviewCoins(PlacementId()) : 0;
}

// ---- the ad ----

void RewardedAdButton::OnClick() {
    if (_isShowingAd || !Enabled()) return;
    const AdStatus status = CurrentStatus();
    if (status == AdStatus::Ready) return ShowAd();
    AdUIHelper::ExplainAndFetch(PlacementId());
    _isAwaited = status == AdStatus::Loading;
    RefreshState();
}

void RewardedAdButton::ShowAd() {
    _isShowingAd = true;
    OnAdStarted();
    if (loadingIndicator) loadingIndicator->SetActive(true);
    if (button) button->interactable = false;

    const Ref self(this);                                 // its screen may close before the ad does
    if (auto* overlay = useGlobalLoadingOverlay ? AdLoadingOverlay::Instance.get() : nullptr)
        overlay->Show(Localize("AD_LOADING", "Loading ad..."), [self] { if (self) self->HandleCancel(); });
    auto granted = [self](int amount) { if (self) self->HandleReward(amount); };
    auto failed = [self] { if (self) self->HandleFailure(); };
    if (useFallbackRewards) return AdFallbackRewards::ShowAdWithFallback(PlacementId(), RewardPreview(), granted, failed);
    AdsManager::Instance->ShowRewarded(PlacementId(), rewardAmount).Then(this, [this, granted, failed](const AdResult& ad) {
        if (ad.earned) granted(ad.coins);
        else if (ad.failed) failed();
        else HandleCancel();
    });
}

void RewardedAdButton::EndAd() {
    _isShowingAd = false;
    _lastStatus.reset();                                  // forces a refresh: ShowAd has changed the look
}

void RewardedAdButton::HandleReward(int amount) {
    EndAd();
    if (auto* overlay = AdLoadingOverlay::Instance.get()) overlay->Hide();
    Note("", "[RewardedAdButton] Reward received: {0} coins", amount);
    OnRewardGranted(amount);
    RefreshState();
}

void RewardedAdButton::HandleFailure() {
    EndAd();
    if (auto* overlay = AdLoadingOverlay::Instance.get()) overlay->Hide();
    Logger::LogWarning("[RewardedAdButton] Ad failed for placement: " + PlacementId());
    OnAdFailed();
    if (auto* toasts = ToastManager::Instance.get()) toasts->ShowError(Localize("AD_FAILED_MESSAGE"));
    RefreshState();
}

// The player has closed the ad, or cancelled while it was loading.
void RewardedAdButton::HandleCancel() {
    EndAd();
    if (auto* overlay = AdLoadingOverlay::Instance.get()) overlay->Hide();
    Logger::LogInfo("[RewardedAdButton] Ad not completed for placement: " + PlacementId());
    OnAdCancelled();
    RefreshState();
}
