// A message as a screen of its own: it hides itself after a while.
#pragma once
#include "game/ui/AnimatedUIScreen.h"

class Text;

class Toast final : public AnimatedUIScreen {
public:
    void ShowMessage(const std::string& message, float duration);
    void OnOpen(const ScreenArgs& args) override;         // a text, or a text and its seconds
    void OnHide(const ScreenArgs& args) override;
    void Describe(Fields& f);
private:
    Routine HideAfter(float duration);
    Ref<Text> messageText;
    RoutineHandle currentRoutine;
};
