// Shows and hides a screen: the one order of its hooks, its animation and the events that tell of it.
#pragma once
#include "game/core/ScreenArgs.h"

class UIScreen;
class UIScreenTypeSO;

class UIAnimationHelper {
public:
    static void ShowWithAnimation(UIScreen* screen, const ScreenArgs& args);
    static void HideWithAnimation(UIScreen* screen, const UIScreenTypeSO* screenType, const ScreenArgs& args, std::function<void()> onComplete);
};
