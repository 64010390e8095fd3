#include "game/ads/RewardedAdFlow.h"
#include "engine/ui/controls.h"
#include "game/ads/AdErrorTracker.h"
#include "game/ads/AdLoadingOverlay.h"
#include "game/ads/AdSupply.h"
#include "game/ads/AdUIFeedbackHandler.h"
#include "game/ads/AdUIHelper.h"
#include "game/ads/AdsManager.h"
#include "game/core/Logger.h"

RewardedAdFlow::RewardedAdFlow(std::string placement, Button* triggerButton) : _placement(std::move(placement)), _triggerButton(triggerButton) {
    AdSupply::OnAdLoadFailed.Add(this, &RewardedAdFlow::OnLoadFailed);
}

void RewardedAdFlow::OnLoadFailed(const std::string& placement, AdType, const std::string& error) {
    if (placement != _placement || !std::exchange(_isAwaited, false)) return;
    if (auto* told = AdUIFeedbackHandler::Instance.get()) told->ShowErrorForCategory(AdErrorTracker::CategorizeError(error));
}

void RewardedAdFlow::SetShowing(bool showing) {
    _isShowing = showing;
    if (_triggerButton) _triggerButton->interactable = !showing;
}

void RewardedAdFlow::TryShow(std::function<void(const AdResult&)> onResult) {
    if (_isShowing) return onResult({});
    const AdStatus status = AdUIHelper::GetStatus(_placement);
    _isAwaited = status == AdStatus::Loading;
    if (status != AdStatus::Ready) {
        AdUIHelper::ExplainAndFetch(_placement);
        return onResult({});
    }
    SetShowing(true);
    Logger::LogInfo("[RewardedAdFlow] Showing ad for placement: " + _placement, Tags::Ads);
    if (auto* overlay = AdLoadingOverlay::Instance.get()) overlay->HideImmediate();
    AdsManager::Instance->ShowRewarded(_placement).Then(this, [this, onResult = std::move(onResult)](const AdResult& ad) {
        if (auto* told = ad.failed ? AdUIFeedbackHandler::Instance.get() : nullptr) told->ShowAdFailed();
        if (!ad.earned) Logger::LogInfo("[RewardedAdFlow] Ad not completed for: " + _placement, Tags::Ads);
        SetShowing(false);
        onResult(ad);
    });
}
