#include "game/hud/CountDownScreen.h"
#include "engine/ui/text.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIAnimator.h"

COMPONENT(CountDownScreen)
void CountDownScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(countText, readyDuration, goDuration, readyKey, goKey, readyFallback, goFallback, readySfx, goSfx, enableAnimations, fadeDuration,
           punchScale, punchDuration);
}

static constexpr float BurstDuration = 0.14f, BurstScale = 1.6f;   // the last word bursts at the end of its time

void CountDownScreen::OnOpen(const ScreenArgs& args) {
    if (auto* callback = args.As<std::function<void()>>()) onComplete = *callback;
    StopRoutine(countRoutine);
    countRoutine = StartRoutine(Count());
}

void CountDownScreen::OnHide(const ScreenArgs& args) {
    UIScreen::OnHide(args);
    StopRoutine(countRoutine);
}

Routine CountDownScreen::Count() {
    co_await NextFrame();
    ShowStage(readyKey, readyFallback, readySfx.get());
    co_await RealSeconds{readyDuration};
    ShowStage(goKey, goFallback, goSfx.get());
    StartMusicBeat();
    co_await RealSeconds{goDuration - BurstDuration};
    Burst();
    co_await RealSeconds{BurstDuration};
    auto callback = std::move(onComplete);                // hiding destroys the screen
    HideScreen(ScreenNames::CountDown);
    if (callback) callback();
}

void CountDownScreen::Burst() {
    if (!countText || !enableAnimations) return;
    StopRoutine(_fade);
    StopRoutine(_punch);
    _fade = StartRoutine(UIAnimator::AnimateTMPAlpha(countText, 1, 0, BurstDuration));
    _punch = AnimHelper::ScaleTo(this, countText->gameObject, {BurstScale, BurstScale, 1}, BurstDuration, Ease::InQuad);
}

void CountDownScreen::ShowStage(const std::string& key, const std::string& fallback, const SoundEventSO* sound) {
    if (!countText) return;
    countText->text = Localize(key, fallback);
    PlaySfx(sound);
    if (!enableAnimations) return;
    StopRoutine(_fade);
    StopRoutine(_punch);
    countText->gameObject->SetLocalScale({1, 1, 1});
    _fade = StartRoutine(UIAnimator::AnimateTMPAlpha(countText, 0, 1, fadeDuration));
    _punch = StartRoutine(UIAnimator::AnimatePunch(countText->Transform(), punchScale, punchDuration));
}
