#include "game/ads/AdvertScreen.h"
#include "engine/base/time.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/ui/ScreenNames.h"

COMPONENT(AdvertScreen)
void AdvertScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(timerText, timerFillImage, skipButton, duration);
    SHOW(_timeRemaining);
}

void AdvertScreen::Awake() {
    AnimatedUIScreen::Awake();
    skipButton->onClick.Add(this, &AdvertScreen::Skip);
}

void AdvertScreen::OnOpen(const ScreenArgs& args) {
    if (auto* closed = args.As<Answer<AdClosed>>()) _closed = *closed;
    _timeRemaining = duration;
}

void AdvertScreen::Update() {
    if (_timeRemaining <= 0) return;
    _timeRemaining -= Time::unscaledDeltaTime;
    timerText->text = std::to_string(int(std::ceil(std::max(0.f, _timeRemaining))));
    timerFillImage->fillAmount = Clamp01(_timeRemaining / duration);
    if (_timeRemaining <= 0) End(true);
}

void AdvertScreen::End(bool watched) {
    _closed.Give({.earned = watched});
    HideScreen(ScreenNames::Advert);
}

void AdvertScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    _timeRemaining = 0;
    _closed.Give({});                                     // no effect if Update has already answered: only the first answer counts
}
