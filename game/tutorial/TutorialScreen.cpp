#include "game/tutorial/TutorialScreen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/ui/UIAnimator.h"

static constexpr float PunchScale = 1.2f, PunchDuration = 0.25f;

COMPONENT(TutorialScreen)
void TutorialScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(instructionText, prefabContainer, wrongSound, dimOverlay, defaultDimAlpha, dimFadeDuration);
}

void TutorialScreen::Awake() {
    UIScreen::Awake();
    EnsureDimOverlay();
}

void TutorialScreen::EnsureDimOverlay() {
    if (dimOverlay) return;
    auto* overlay = new GameObject("DimOverlay", gameObject);
    overlay->SetSiblingIndex(0);                          // behind the rest
    dimOverlay = overlay->AddComponent<Image>();
    dimOverlay->color = {0, 0, 0, 0};
    dimOverlay->raycastTarget = false;
    dimOverlay->Transform()->Fill();
}

void TutorialScreen::OnShow() {
    UIScreen::OnShow();
    SetTouchable(false);                                  // so that the pause button can be tapped
    SetDim(0);
}

void TutorialScreen::OnOpen(const ScreenArgs& args) {
    if (currentPrefabInstance) Destroy(currentPrefabInstance.get());
    TutorialTipArgs tip;
    if (auto* given = args.As<TutorialTipArgs>()) tip = *given;
    else if (auto* text = args.As<std::string>()) tip.text = *text;
    if (instructionText) instructionText->key = tip.text;
    if (tip.gesturePrefab && prefabContainer) {
        currentPrefabInstance = Instantiate(tip.gesturePrefab.get(), prefabContainer.get());
        if (auto* place = RectTransform::Of(currentPrefabInstance.get())) {
            place->SetAnchors(Align::Center);
            place->SetPivot({0.5f, 0.5f});
        }
        currentPrefabInstance->SetLocalPosition({});
    }
    EventBus::Instance().Subscribe(_heard, this, &TutorialScreen::OnGesture);
    StopRoutine(_fade);
    _fade = StartRoutine(FadeDimOverlay(tip.dimAlpha >= 0 ? tip.dimAlpha : defaultDimAlpha));
}

void TutorialScreen::OnHide(const ScreenArgs& args) {
    _heard.Clear();
    StopRoutine(_fade);
    SetDim(0);
    if (currentPrefabInstance) Destroy(currentPrefabInstance.get());
    UIScreen::OnHide(args);
}

void TutorialScreen::Update() {
    IRun* run = IRun::Current();
    canvasGroup->alpha = run && run->State == GameplayState::Paused ? 0 : 1;   // hidden behind the pause menu
}

void TutorialScreen::SetDim(float alpha) { dimOverlay->color = dimOverlay->color.WithAlpha(alpha); }

Routine TutorialScreen::FadeDimOverlay(float alpha) {
    float from = dimOverlay->color.a;
    auto fade = [&](float t) { SetDim(Lerp(from, alpha, Clamp01(t))); };
    co_await TweenSteps(dimFadeDuration, fade);
    SetDim(alpha);
}

// Only wrong gestures get here, as the right one has already ended the tip.
void TutorialScreen::OnGesture(const GestureEvent&) {
    PlaySfx(wrongSound.get());
    if (!prefabContainer) return;
    StopRoutine(_punch);
    prefabContainer->SetLocalScale({1, 1, 1});
    _punch = StartRoutine(UIAnimator::AnimatePunch(RectTransform::Need(prefabContainer.get()), PunchScale, PunchDuration));
}
