// Runs one rewarded ad for a screen. The button that starts it is disabled meanwhile; a toast says why an ad can't be shown.
#pragma once
#include "engine/scene/component.h"
#include <functional>

class Button;
struct AdResult;

class RewardedAdFlow final : public Thing {
public:
    RewardedAdFlow(std::string placement, Button* triggerButton);
    bool IsShowing() const { return _isShowing; }
    void TryShow(std::function<void(const AdResult& ad)> onResult);
    void Reset() { SetShowing(false); }

private:
    void SetShowing(bool showing);

    std::string _placement;
    Ref<Button> _triggerButton;
    bool _isShowing = false;
};
