// Shows toasts that say why there is no ad: when a button asks for one, and optionally whenever one fails to load.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

enum class AdErrorCategory : int;
enum class AdStatus;
enum class AdType : int;
enum class ToastType : int;

class AdUIFeedbackHandler final : public Component {
public:
    static inline Ref<AdUIFeedbackHandler> Instance;

    void ShowStatusFeedback(AdStatus status) const;       // nothing when an ad is ready
    void ShowErrorForCategory(AdErrorCategory category) const;
    void ShowAdFailed() const;
    static void ShowMessage(const std::string& message, ToastType type = {});

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    void OnLoadFailed(const std::string& placement, AdType type, const std::string& error);
    void OnLoadSkipped(const std::string& placement, AdType type);

    bool showErrorToasts = true, showNetworkToasts = true;   // these toasts also appear when an ad fails to load in advance
    std::string adLoadingKey = "AD_LOADING", defaultAdLoading = "Loading ad...";
    std::string adFailedKey = "AD_FAILED", defaultAdFailed = "Could not load ad. Please try again.";
    std::string adNoNetworkKey = "AD_NO_NETWORK", defaultAdNoNetwork = "No internet connection";
    std::string adNotReadyKey = "AD_NOT_READY", defaultAdNotReady = "Ad not ready yet";
    std::string adCooldownKey = "AD_ON_COOLDOWN", defaultAdCooldown = "Please wait before watching another ad";
    std::string adDailyLimitKey = "AD_DAILY_LIMIT", defaultAdDailyLimit = "Daily ad limit reached. Come back tomorrow!";
    Subscriptions _heard;
};
