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

void RewardedAdFlow::TryShow(std::function<void(bool)> onResult) {
    if (_isShowing) return onResult(false);
    if (AdUIHelper::GetStatus(_placement) != AdStatus::Ready) {
        ExplainStatus();
        return onResult(false);
    }
    SetShowing(true);
    Logger::LogInfo("[RewardedAdFlow] Showing ad for placement: " + _placement, Tags::Ads);
    if (auto* overlay = AdLoadingOverlay::Instance.get()) overlay->HideImmediate();
    AdsManager::Instance->ShowRewarded(_placement, [flow = Ref(this), onResult = std::move(onResult)](bool rewarded) {
        if (!flow) return;                                // the screen is gone
        if (auto* overlay = AdLoadingOverlay::Instance.get()) overlay->Hide();
        if (rewarded) AdsManager::Instance->LoadRewarded(flow->_placement);
        else {
            Tell("AD_FAILED", "Could not load ad. Please try again.");
            Logger::LogInfo("[RewardedAdFlow] Ad not completed for: " + flow->_placement, Tags::Ads);
        }
        flow->SetShowing(false);
        onResult(rewarded);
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
