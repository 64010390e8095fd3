#include "game/hud/ContinueScreenPresentation.h"
#include "engine/ui/canvas.h"
#include "game/camera/CameraManager.h"
#include "game/core/Pulse.h"
#include "game/hud/ContinueTimerPresentation.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/UIAnimator.h"

COMPONENT(ContinueScreenPresentation)
void ContinueScreenPresentation::Describe(Fields& f) {
    FIELDS(rootGroup, dimGroup, titleGroup, leftPanelGroup, rightPanelGroup, continueButtonGroup, cancelButtonGroup, contentRoot, titleRoot,
           leftTitleLine, rightTitleLine, leftPanelRoot, rightPanelRoot, continueButtonRoot, cancelButtonRoot, timerPresentation);
    FIELDS(phaseZeroDuration, dimFadeDuration, dimTargetAlpha, rootFadeDuration, titleDuration, titleStartScale, lineDuration, panelDuration,
           panelStagger, leftPanelOffset, rightPanelOffset, buttonDuration, cancelDelay, continueStartScale, continuePunchScale, idleButtonPulseScale,
           idleButtonPulseDuration);
    FIELDS(enableCameraDrama, enablePhaseZeroShake, cameraZoomInDeltaZ, cameraZoomInDuration, cameraZoomOutDuration, phaseZeroShakeIntensity,
           phaseZeroShakeDuration, timeoutShakeStrength, timeoutShakeDuration);
}

namespace {
constexpr float CancelFadeDuration = 0.18f;
constexpr float GrowingPart = 0.7f;                       // the share of the continue button's entrance in which it grows; then it shrinks a little

void SetSize(const Ref<RectTransform>& rect, Vec3 scale) { if (rect) rect->gameObject->SetLocalScale(scale); }
void SetTouchable(const Ref<CanvasGroup>& group, bool can) { if (group) group->interactable = can; }
GameObject* ObjectOf(const Ref<RectTransform>& rect) { return rect ? rect->gameObject : nullptr; }
}

void ContinueScreenPresentation::Awake() {
    if (leftPanelRoot) _leftPanelBase = leftPanelRoot->AnchoredPosition();
    if (rightPanelRoot) _rightPanelBase = rightPanelRoot->AnchoredPosition();
}

// ---- the intro ----

void ContinueScreenPresentation::PlayIntro() {
    StopAllRoutines();
    ResetToStart();
    ZoomCamera(true);
    StartRoutine(Intro());
}

void ContinueScreenPresentation::ResetToStart() {
    _mayPulse = true;
    for (auto* group : {&rootGroup, &dimGroup, &titleGroup, &leftPanelGroup, &rightPanelGroup, &continueButtonGroup, &cancelButtonGroup})
        if (*group) (*group)->alpha = 0;
    SetTouchable(continueButtonGroup, false);             // a button takes touches once it can be seen
    SetTouchable(cancelButtonGroup, false);
    for (auto* line : {&leftTitleLine, &rightTitleLine}) SetSize(*line, {0, 1, 1});
    if (timerPresentation) timerPresentation->ResetState();
}

Routine ContinueScreenPresentation::Intro() {
    auto fadeIn = [&](const Ref<CanvasGroup>& group, float duration, float to = 1) {
        AnimHelper::Fade(this, group.get(), 0, to, duration, Ease::OutCubic);
    };
    auto scale = [&](const Ref<RectTransform>& rect, Vec3 from, float to, float duration, EasingFunction ease, AnimHelper::Callback then = {}) {
        AnimHelper::Scale(this, ObjectOf(rect), from, {to, to, 1}, duration, ease, std::move(then));
    };

    // The camera shakes. The background darkens slowly at first, so that the player sees what hit him.
    if (enablePhaseZeroShake) ShakeCamera(ShakeChannel::UI, phaseZeroShakeIntensity, phaseZeroShakeDuration);
    AnimHelper::Fade(this, dimGroup.get(), 0, dimTargetAlpha, dimFadeDuration, Ease::InOutCubic);
    co_await RealSeconds{phaseZeroDuration};

    // Title, and the dial below it.
    fadeIn(rootGroup, rootFadeDuration);
    fadeIn(titleGroup, titleDuration);
    scale(titleRoot, {titleStartScale, titleStartScale, 1}, 1, titleDuration, Ease::OutBack);
    co_await RealSeconds{titleDuration};
    for (auto* line : {&leftTitleLine, &rightTitleLine}) scale(*line, {0, 1, 1}, 1, lineDuration, Ease::OutCubic);
    co_await RealSeconds{0.05f};
    if (timerPresentation) timerPresentation->PlayEntrance();
    co_await RealSeconds{0.1f};

    // The side panels slide in.
    fadeIn(leftPanelGroup, panelDuration);
    AnimHelper::UIMove(this, leftPanelRoot.get(), _leftPanelBase + leftPanelOffset, _leftPanelBase, panelDuration, Ease::OutCubic);
    co_await RealSeconds{panelStagger};
    fadeIn(rightPanelGroup, panelDuration);
    AnimHelper::UIMove(this, rightPanelRoot.get(), _rightPanelBase + rightPanelOffset, _rightPanelBase, panelDuration, Ease::OutCubic);
    co_await RealSeconds{panelDuration};
    PanelsIntroCompleted();
    co_await RealSeconds{0.1f};

    // The buttons.
    fadeIn(continueButtonGroup, buttonDuration);
    SetTouchable(continueButtonGroup, true);
    scale(continueButtonRoot, {continueStartScale, continueStartScale, 1}, continuePunchScale, GrowingPart * buttonDuration, Ease::OutBack,
          [this] { AnimHelper::ScaleTo(this, ObjectOf(continueButtonRoot), {1, 1, 1}, (1 - GrowingPart) * buttonDuration, Ease::OutCubic); });
    co_await RealSeconds{cancelDelay};
    fadeIn(cancelButtonGroup, CancelFadeDuration);
    SetTouchable(cancelButtonGroup, true);
    co_await RealSeconds{buttonDuration};
    if (!continueButtonRoot || !_mayPulse) co_return;
    const Vec3 breath{idleButtonPulseScale, idleButtonPulseScale, 1};
    _buttonPulseRoutine = StartRoutine(Pulse(continueButtonRoot->gameObject, {1, 1, 1}, breath, idleButtonPulseDuration / 2, Endless, Softly()));
}

// ---- while it is shown ----

void ContinueScreenPresentation::StopIdlePulse() {
    _mayPulse = false;
    if (!_buttonPulseRoutine) return;
    StopRoutine(_buttonPulseRoutine);
    SetSize(continueButtonRoot, {1, 1, 1});
}

void ContinueScreenPresentation::Punch(const Ref<RectTransform>& rect, float scale, float duration) {
    if (!rect) return;
    SetSize(rect, {1, 1, 1});
    StartRoutine(UIAnimator::AnimatePunch(rect, scale, duration));
}

void ContinueScreenPresentation::PlayAdReadyPulse() { Punch(continueButtonRoot, 1.12f, 0.22f); }
void ContinueScreenPresentation::PlayContinuePressed() {
    StopIdlePulse();
    Punch(continueButtonRoot, 1.12f, 0.18f);
}
void ContinueScreenPresentation::PlayCancelPressed() { Punch(cancelButtonRoot, 1.06f, 0.14f); }

void ContinueScreenPresentation::SetUrgent(bool urgent) { if (timerPresentation) timerPresentation->SetUrgent(urgent); }

void ContinueScreenPresentation::PlayTimeout() {
    StopIdlePulse();
    AnimHelper::UIShake(this, contentRoot.get(), timeoutShakeStrength, timeoutShakeDuration);
}

void ContinueScreenPresentation::StopAllPresentation() {
    StopAllRoutines();
    SetSize(continueButtonRoot, {1, 1, 1});
    if (timerPresentation) timerPresentation->StopAllPresentation();
    ZoomCamera(false);
}

// ---- the camera ----

void ContinueScreenPresentation::ZoomCamera(bool in) {
    auto* cameras = CameraManager::Instance.get();
    if (in == _zoomed || !enableCameraDrama || !cameras) return;
    _zoomed = in;
    cameras->Approach(in ? cameraZoomInDeltaZ : 0, in ? cameraZoomInDuration : cameraZoomOutDuration);
}
