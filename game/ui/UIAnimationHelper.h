// Shows and hides a screen: calls its hooks, plays its animation and publishes the events, always in the same order.
#pragma once
#include "game/core/ScreenArgs.h"

class UIScreen;
class UIScreenTypeSO;

class UIAnimationHelper {
public:
    static void ShowWithAnimation(UIScreen* screen, const ScreenArgs& args);
    static void HideWithAnimation(UIScreen* screen, const UIScreenTypeSO* screenType, const ScreenArgs& args, std::function<void()> onComplete);
};
