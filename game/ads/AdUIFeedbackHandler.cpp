#include "game/ads/AdUIFeedbackHandler.h"
#include "engine/scene/object.h"
#include "game/ads/AdErrorTracker.h"
#include "game/ads/AdSupply.h"
#include "game/ads/AdUIHelper.h"
#include "game/core/calls.h"
#include "game/ui/ToastManager.h"

COMPONENT(AdUIFeedbackHandler)
void AdUIFeedbackHandler::Describe(Fields& f) {
    FIELDS(showErrorToasts, showNetworkToasts, adLoadingKey, defaultAdLoading, adFailedKey, defaultAdFailed, adNoNetworkKey, defaultAdNoNetwork,
           adNotReadyKey, defaultAdNotReady, adCooldownKey, defaultAdCooldown, adDailyLimitKey, defaultAdDailyLimit);
}

void AdUIFeedbackHandler::Awake() {
    if (Instance) return Destroy(gameObject);
    Instance = this;
}

void AdUIFeedbackHandler::OnEnable() {
    _heard.Add(AdSupply::OnAdLoadFailed, this, &AdUIFeedbackHandler::OnLoadFailed);
    _heard.Add(AdSupply::OnAdLoadSkippedNoNetwork, this, &AdUIFeedbackHandler::OnLoadSkipped);
}

static void Say(const std::string& key, const std::string& fallback, ToastManager::ToastType type) {
    AdUIFeedbackHandler::ShowMessage(LocalizeOr(key, fallback), type);
}

void AdUIFeedbackHandler::ShowStatusFeedback(AdStatus status) const {
    using enum ToastType;
    switch (status) {
        case AdStatus::Ready: return;
        case AdStatus::Loading: return Say(adLoadingKey, defaultAdLoading, Info);
        case AdStatus::NoNetwork: return Say(adNoNetworkKey, defaultAdNoNetwork, Error);
        case AdStatus::OnCooldown: return Say(adCooldownKey, defaultAdCooldown, Warning);
        case AdStatus::DailyLimitReached: return Say(adDailyLimitKey, defaultAdDailyLimit, Warning);
        case AdStatus::NotConfigured: case AdStatus::Disabled: return Say(adNotReadyKey, defaultAdNotReady, Info);
    }
}

void AdUIFeedbackHandler::ShowErrorForCategory(AdErrorCategory category) const {
    auto say = [](const std::string& key, const std::string& fallback) {
        if (auto* toasts = ToastManager::Instance.get()) toasts->ShowError(LocalizeOr(key, fallback));
    };
    switch (category) {
        case AdErrorCategory::Timeout: return say(adFailedKey, "Ad loading timed out");
        case AdErrorCategory::NoFill: return say(adFailedKey, "No ads available right now");
        case AdErrorCategory::NoNetwork: return say(adNoNetworkKey, defaultAdNoNetwork);
        default: return say(adFailedKey, defaultAdFailed);
    }
}

void AdUIFeedbackHandler::ShowAdFailed() const { Say(adFailedKey, defaultAdFailed, ToastManager::ToastType::Error); }

void AdUIFeedbackHandler::ShowMessage(const std::string& message, ToastType type) {
    if (auto* toasts = ToastManager::Instance.get()) toasts->Show(message, type);
}

void AdUIFeedbackHandler::OnLoadFailed(const std::string&, AdType, const std::string& error) {
    if (showErrorToasts) ShowErrorForCategory(AdErrorTracker::CategorizeError(error));
}
void AdUIFeedbackHandler::OnLoadSkipped(const std::string&, AdType) {
    if (showNetworkToasts) Say(adNoNetworkKey, defaultAdNoNetwork, ToastManager::ToastType::Warning);
}
