// Moves a picture, usually of a hand, as a finger should move: over and over, also while the game is paused.
#pragma once
#include "engine/scene/component.h"

class CanvasGroup;
class Graphic;
class SpriteRenderer;

ENUM(HandGestureType, None, Tap, SwipeUp, SwipeDown, SwipeLeft, SwipeRight, LoopMove);

class HandTutorialAnimator final : public Component {
public:
    HandGestureType gestureType = HandGestureType::None;
    float moveDistance = 100;                             // the way of a swipe, or to and fro
    float moveDuration = 0.5f;                            // real seconds, as all below
    float tapScale = 0.8f, tapDuration = 0.2f;            // the scale while it is pressed down, and the seconds until then
    bool autoPlay = true;                                 // it starts when the object is shown
    float vanishDuration = 0.25f;                         // the hand is hidden for this long after a swipe
    float loopPause = 0.3f;                               // the hand waits for this long at the start before the next one
    float endHoldBeforeHide = 0.15f;

    void PlayGesture();                                   // restarts it

    void Awake() override;
    void OnEnable() override;
    void Describe(Fields& f);
private:
    Routine TapAnim();
    Routine SwipeAnim(Vec3 dir);
    Routine LoopMoveAnim(Vec3 dir);
    Routine MoveTo(Vec3 from, Vec3 to, float duration);
    Routine ScaleTo(float target, float duration);
    void ShowVisuals(bool shown = true);
    void HideVisuals() { ShowVisuals(false); }

    Vec3 startLocalPos;
    RoutineHandle animCoroutine;
    Ref<CanvasGroup> canvasGroup;
    std::vector<Ref<Graphic>> graphics;
    std::vector<Ref<SpriteRenderer>> spriteRenderers;
};
