#include "game/ads/RewardedAdFlow.h"
#include "engine/ui/controls.h"
#include "game/ads/AdLoadingOverlay.h"
#include "game/ads/AdUIHelper.h"
#include "game/ads/AdsManager.h"
#include "game/core/Logger.h"
#include "game/core/calls.h"
#include "game/ui/ToastManager.h"

using ToastType = ToastManager::ToastType;

static void Tell(const char* key, const char* fallback, ToastType type = ToastType::Warning) {
    if (auto* toasts = ToastManager::Instance.get()) toasts->Show(Localize(key, fallback), type);
}

RewardedAdFlow::RewardedAdFlow(std::string placement, Button* triggerButton) : _placement(std::move(placement)), _triggerButton(triggerButton) {}

void RewardedAdFlow::SetShowing(bool showing) {
    _isShowing = showing;
    if (_triggerButton) _triggerButton->interactable = !showing;
}

void RewardedAdFlow::TryShow(std::function<void(const AdResult&)> onResult) {
    if (_isShowing) return onResult({});
    if (AdUIHelper::GetStatus(_placement) != AdStatus::Ready) {
        ExplainStatus();
        return onResult({});
    }
    SetShowing(true);
    Logger::LogInfo("[RewardedAdFlow] Showing ad for placement: " + _placement, Tags::Ads);
    if (auto* overlay = AdLoadingOverlay::Instance.get()) overlay->HideImmediate();
    AdsManager::Instance->ShowRewarded(_placement).Then(this, [this, onResult = std::move(onResult)](const AdResult& ad) {
        if (ad.failed) Tell("AD_FAILED", "Could not load ad. Please try again.");
        if (!ad.earned) Logger::LogInfo("[RewardedAdFlow] Ad not completed for: " + _placement, Tags::Ads);
        SetShowing(false);
        onResult(ad);
    });
}

void RewardedAdFlow::ExplainStatus() {
    switch (AdUIHelper::GetStatus(_placement)) {
        case AdStatus::Loading:
            Tell("AD_LOADING", "Loading ad...");
            AdsManager::Instance->LoadRewarded(_placement);
            return;
        case AdStatus::NoNetwork: return Tell("AD_NO_NETWORK", "No internet connection.");
        case AdStatus::OnCooldown: return Tell("AD_ON_COOLDOWN", "Please wait before watching another ad.");
        case AdStatus::DailyLimitReached: return Tell("AD_DAILY_LIMIT", "Daily ad limit reached. Come back tomorrow!", ToastType::Info);
        default: return Tell("AD_NOT_READY", "Ad not ready yet.");
    }
}
