// Screens by name, for code that shouldn't know how they are made.
//
//     screens->Show("Continue", offer);      screens->Show("Loading", "Gameplay");      screens->Show("CountDown", [this] { Go(); });
#pragma once
#include "game/core/ScreenArgs.h"

class IUIManager {
public:
    virtual ~IUIManager() = default;
    virtual void Show(const std::string& screenId, const ScreenArgs& args = {}) = 0;
    virtual void Hide(const std::string& screenId, const ScreenArgs& args = {}) = 0;
    virtual bool HasScreen(const std::string& screenId) const = 0;
};
