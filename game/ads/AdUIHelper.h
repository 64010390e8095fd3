// Whether the rewarded ad of a placement can be watched now, and how screens say why not.
#pragma once
#include <string>

enum class AdStatus { Ready, Loading, NoNetwork, OnCooldown, DailyLimitReached, NotConfigured, Disabled };

class AdUIHelper {
public:
    static AdStatus GetStatus(const std::string& placement);
    static std::string GetStatusLocKey(AdStatus status);
    static std::string GetStatusMessage(AdStatus status); // in English, for want of a text
};
