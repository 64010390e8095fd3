// Whether the rewarded ad of a placement can be watched now, and how screens say why not.
#pragma once
#include "engine/base/math.h"
#include <string>

enum class AdStatus { Ready, Loading, NoNetwork, OnCooldown, DailyLimitReached, NotConfigured, Disabled };

class AdUIHelper {
public:
    static AdStatus GetStatus(const std::string& placement);
    static std::string GetStatusLocKey(AdStatus status);
    static std::string GetStatusMessage(AdStatus status); // the English text, for a missing translation
    static Color GetButtonColor(AdStatus status);
    static void ExplainAndFetch(const std::string& placement);   // tells a player who wants an ad why there is none, and loads it if it can come
    static std::string GetCooldownText(const std::string& placement);   // "2:05", or empty when there is no cooldown
    static bool IsButtonInteractable(const std::string& placement) { return GetStatus(placement) == AdStatus::Ready; }
    static bool ShouldShowLoadingIndicator(const std::string& placement) { return GetStatus(placement) == AdStatus::Loading; }
};
