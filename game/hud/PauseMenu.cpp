#include "game/hud/PauseMenu.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "game/core/TimeManager.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/run/GameplayManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIAnimator.h"

static constexpr float SmallButton = 0.9f;                // the size at which a button starts to grow
static constexpr float LeavingDuration = 0.2f;            // seconds, as the summary takes to appear

COMPONENT(PauseMenu)
void PauseMenu::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(resumeButton, restartButton, mainMenuButton, settingsButton, blurCanvasGroup, blurFadeInDuration, panelRoot, panelShowDuration,
           panelShowStartScale, panelShowCurve, buttonsYOffset, disableLayoutDuringStagger, fallbackToScaleWhenLayoutActive, buttonsMoveDuration,
           buttonsStaggerDelay, buttonsCurve, frameGraphic, flashColor, flashDuration, flashFadeBackDuration);
}

void PauseMenu::Awake() {
    AnimatedUIScreen::Awake();
    if (!panelRoot) panelRoot = panelRect ? panelRect.get() : RectTransform::Need(gameObject);
    if (frameGraphic) _frameColor = frameGraphic->color;

    struct Choice { Button* button; void (PauseMenu::*click)(); };
    for (Choice c : {Choice{settingsButton.get(), &PauseMenu::OnSettingsClicked}, {restartButton.get(), &PauseMenu::OnRestartClicked},
                     {mainMenuButton.get(), &PauseMenu::OnMainMenuClicked}, {resumeButton.get(), &PauseMenu::OnResumeClicked}}) {
        if (!c.button) continue;
        c.button->onClick.Add(this, c.click);
        _buttons.push_back({RectTransform::Need(c.button->gameObject), c.button->gameObject->GetOrAddComponent<CanvasGroup>(), {}});
    }
}

// ---- opening ----

void PauseMenu::OnShow() {
    AnimatedUIScreen::OnShow();
    StopAllRoutines();
    if (!std::exchange(_placed, true)) {                  // the panel's layout only positions them once it is active
        LayoutNow(gameObject);
        for (auto& b : _buttons) b.target = b.rect->AnchoredPosition();
    }
    StartRoutine(ShowSequence());
}

Routine PauseMenu::ShowSequence() {
    for (auto& b : _buttons) Place(b, 0);
    auto* panel = panelRoot->gameObject->GetOrAddComponent<CanvasGroup>();   // the screen's own group is used by its hide animation
    auto step = [&](float t) {
        float seconds = t * panelShowDuration;
        float shown = Clamp01(Along(panelShowCurve, Clamp01(t))), scale = Lerp(panelShowStartScale, 1.f, shown);
        panelRoot->gameObject->SetLocalScale({scale, scale, 1});
        panel->alpha = shown;
        if (blurCanvasGroup) blurCanvasGroup->alpha = Clamp01(seconds / blurFadeInDuration);
        if (frameGraphic) frameGraphic->color = Lerp(flashColor, _frameColor, Clamp01((seconds - flashDuration) / flashFadeBackDuration));
    };
    co_await TweenSteps(panelShowDuration, step);
    step(1);
    if (blurCanvasGroup) blurCanvasGroup->alpha = 1;      // it may be slower than the panel
    if (frameGraphic) frameGraphic->color = _frameColor;
    for (size_t i = 0; i < _buttons.size(); i++) StartRoutine(AnimateButtonIn(_buttons[i], buttonsStaggerDelay * float(i)));
}

void PauseMenu::Place(const SlidingButton& button, float way) const {
    button.group->alpha = way;
    const float scale = Lerp(SmallButton, 1.f, way);
    if (disableLayoutDuringStagger) button.rect->SetAnchoredPosition(button.target - Vec2{0, std::abs(buttonsYOffset) * (1 - way)});
    else if (fallbackToScaleWhenLayoutActive) button.rect->gameObject->SetLocalScale({scale, scale, 1});
}

Routine PauseMenu::AnimateButtonIn(SlidingButton button, float delay) {
    if (delay > 0) co_await RealSeconds{delay};
    auto step = [&](float t) { Place(button, Clamp01(Along(buttonsCurve, Clamp01(t)))); };
    co_await TweenSteps(buttonsMoveDuration, step);
    step(1);
}

// ---- the choices ----

void PauseMenu::OnResumeClicked() {
    HideScreen(ScreenNames::PauseMenu);
    if (auto* run = GameplayManager::Instance.get()) run->CountDownToResume();
}

void PauseMenu::OnRestartClicked() {
    HideScreen(ScreenNames::PauseMenu);
    if (auto* run = GameplayManager::Instance.get()) run->RestartLevel();
}

// It fades while the summary appears below it: else the run would light up in between.
void PauseMenu::OnMainMenuClicked() {
    if (auto* time = TimeManager::Instance.get()) time->ResetTimeScale();
    if (auto* run = GameplayManager::Instance.get()) run->ExitToMenuWithSave();
    SetTouchable(false);
    StartRoutine(UIAnimator::AnimateAlpha(canvasGroup, 1, 0, LeavingDuration, [] { HideScreen(ScreenNames::PauseMenu); }));
}

void PauseMenu::OnSettingsClicked() { ShowScreen(ScreenNames::Settings); }
