// Runs one rewarded ad for a screen. The button that starts it is disabled meanwhile; a toast says why an ad can't be shown.
#pragma once
#include "engine/scene/component.h"
#include <functional>

class Button;
enum class AdType : int;
struct AdResult;

class RewardedAdFlow final : public Thing {
public:
    RewardedAdFlow(std::string placement, Button* triggerButton);
    bool IsShowing() const { return _isShowing; }
    void TryShow(std::function<void(const AdResult& ad)> onResult);
    void Reset() {
        SetShowing(false);
        _isAwaited = false;
    }

private:
    void SetShowing(bool showing);
    void OnLoadFailed(const std::string& placement, AdType type, const std::string& error);

    std::string _placement;
    Ref<Button> _triggerButton;
    bool _isShowing = false, _isAwaited = false;          // _isAwaited: the player was told that an ad is loading
};
