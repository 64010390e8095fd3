// What screens ask of advertising. As long as no object of the game provides it, no ad is ever ready and every offer says so.
#pragma once
#include "engine/scene/component.h"
#include <functional>

class AdsManager : public Component {
public:
    static inline Ref<AdsManager> Instance;

    virtual void LoadRewarded(const std::string& placement) = 0;
    virtual bool IsRewardedReady(const std::string& placement) const = 0;
    virtual void ShowRewarded(const std::string& placement, std::function<void(bool rewarded)> onClosed) = 0;
    virtual int GetRemainingAdsToday(const std::string& placement) const = 0;
    virtual int GetCooldownRemainingSeconds(const std::string& placement) const = 0;
};
