// The motion of the revive offer: the camera jolts and comes closer, then backdrop, title, dial, side panels and buttons
// appear one after the other. On real time.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class CanvasGroup;
class ContinueTimerPresentation;
class RectTransform;

class ContinueScreenPresentation final : public Component {
public:
    Event<> PanelsIntroCompleted;                         // raised when both side panels have arrived

    void PlayIntro();
    void StopAllPresentation();
    void PlayAdReadyPulse();
    void PlayContinuePressed();
    void PlayCancelPressed();
    void PlayTimeout();
    void SetUrgent(bool urgent);                          // colours the dial

    void Awake() override;
    void OnDisable() override { StopAllPresentation(); }
    void Describe(Fields& f);

private:
    void ResetToStart();
    Routine Intro();
    void StopIdlePulse();
    void Punch(const Ref<RectTransform>& rect, float scale, float duration);
    void ZoomCamera(bool in);

    // The groups fade in, and the rects move.
    Ref<CanvasGroup> rootGroup, dimGroup, titleGroup, leftPanelGroup, rightPanelGroup, continueButtonGroup, cancelButtonGroup;
    Ref<RectTransform> contentRoot, titleRoot, leftTitleLine, rightTitleLine, leftPanelRoot, rightPanelRoot, continueButtonRoot, cancelButtonRoot;
    Ref<ContinueTimerPresentation> timerPresentation;

    float phaseZeroDuration = 0.16f, dimFadeDuration = 0.24f, dimTargetAlpha = 1, rootFadeDuration = 0.22f;
    float titleDuration = 0.28f, titleStartScale = 1.12f, lineDuration = 0.24f;
    float panelDuration = 0.28f, panelStagger = 0.08f;
    Vec2 leftPanelOffset{-60, 0}, rightPanelOffset{60, 0};
    float buttonDuration = 0.3f, cancelDelay = 0.12f, continueStartScale = 0.05f, continuePunchScale = 1.08f;
    float idleButtonPulseScale = 1.025f, idleButtonPulseDuration = 1.35f;
    bool enableCameraDrama = true, enablePhaseZeroShake = true;
    float cameraZoomInDeltaZ = 0.75f, cameraZoomInDuration = 0.6f, cameraZoomOutDuration = 0.25f;
    float phaseZeroShakeIntensity = 0.18f, phaseZeroShakeDuration = 0.12f;
    float timeoutShakeStrength = 18, timeoutShakeDuration = 0.25f;

    Vec2 _leftPanelBase, _rightPanelBase;                 // where the panels stand in the layout
    bool _zoomed = false, _mayPulse = false;              // _mayPulse: the continue button hasn't been pressed yet
    RoutineHandle _buttonPulseRoutine;
};
