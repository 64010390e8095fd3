#include "game/ui/Toast.h"
#include "engine/ui/text.h"

static constexpr float StandardDuration = 2;

COMPONENT(Toast)
void Toast::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(messageText);
}

void Toast::ShowMessage(const std::string& message, float duration) {
    StopRoutine(currentRoutine);
    SetText(messageText, message);
    OnShow();
    PlayShowAnimationIfConfigured();
    currentRoutine = StartRoutine(HideAfter(duration));
}

Routine Toast::HideAfter(float duration) {
    if (duration > 0) co_await RealSeconds(duration);
    HideWithAnimation([this] { currentRoutine = {}; }, {});
}

void Toast::OnOpen(const ScreenArgs& args) {
    if (auto* text = args.As<std::string>()) ShowMessage(*text, StandardDuration);
    else if (auto* timed = args.As<std::tuple<std::string, float>>()) ShowMessage(std::get<0>(*timed), std::get<1>(*timed));
}

void Toast::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    StopRoutine(currentRoutine);
}
