#include "game/tutorial/HandTutorialAnimator.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "game/core/Tween.h"

static constexpr float RestBetweenTaps = 0.3f;            // real seconds

COMPONENT(HandTutorialAnimator)
void HandTutorialAnimator::Describe(Fields& f) {
    FIELDS(gestureType, moveDistance, moveDuration, tapScale, tapDuration, autoPlay, vanishDuration, loopPause, endHoldBeforeHide);
}

void HandTutorialAnimator::Awake() {
    canvasGroup = GetComponent<CanvasGroup>();
    std::vector<Graphic*> onCanvas;
    std::vector<SpriteRenderer*> inWorld;
    gameObject->GetComponentsInChildren(onCanvas, true);
    gameObject->GetComponentsInChildren(inWorld, true);
    graphics.assign(onCanvas.begin(), onCanvas.end());
    spriteRenderers.assign(inWorld.begin(), inWorld.end());
}

void HandTutorialAnimator::OnEnable() {
    startLocalPos = gameObject->LocalPosition();
    ShowVisuals();
    if (autoPlay) PlayGesture();
}

void HandTutorialAnimator::ShowVisuals(bool shown) {
    if (canvasGroup) canvasGroup->SetVisible(shown);
    for (auto& graphic : graphics) if (graphic) graphic->SetEnabled(shown);
    for (auto& sprite : spriteRenderers) if (sprite) sprite->SetEnabled(shown);
}

// ---- the gestures ----

void HandTutorialAnimator::PlayGesture() {
    StopRoutine(animCoroutine);
    switch (gestureType) {
        case HandGestureType::None: return;
        case HandGestureType::Tap: animCoroutine = StartRoutine(TapAnim()); return;
        case HandGestureType::SwipeUp: animCoroutine = StartRoutine(SwipeAnim({0, 1})); return;
        case HandGestureType::SwipeDown: animCoroutine = StartRoutine(SwipeAnim({0, -1})); return;
        case HandGestureType::SwipeLeft: animCoroutine = StartRoutine(SwipeAnim({-1, 0})); return;
        case HandGestureType::SwipeRight: animCoroutine = StartRoutine(SwipeAnim({1, 0})); return;
        case HandGestureType::LoopMove: animCoroutine = StartRoutine(LoopMoveAnim({0, 1})); return;
    }
}

Routine HandTutorialAnimator::TapAnim() {
    while (true) {
        co_await ScaleTo(tapScale, tapDuration);
        co_await ScaleTo(1, tapDuration);
        co_await RealSeconds{RestBetweenTaps};
    }
}

Routine HandTutorialAnimator::SwipeAnim(Vec3 dir) {
    while (true) {
        gameObject->SetLocalPosition(startLocalPos);
        ShowVisuals();
        co_await MoveTo(startLocalPos, startLocalPos + dir * moveDistance, moveDuration);
        if (endHoldBeforeHide > 0) co_await RealSeconds{endHoldBeforeHide};
        HideVisuals();
        if (vanishDuration > 0) co_await RealSeconds{vanishDuration};
        gameObject->SetLocalPosition(startLocalPos);
        ShowVisuals();
        if (loopPause > 0) co_await RealSeconds{loopPause};
        else co_await NextFrame();                        // the loop needs a pause, also when nothing else takes time
    }
}

Routine HandTutorialAnimator::LoopMoveAnim(Vec3 dir) {
    const Vec3 there = startLocalPos + dir * moveDistance;
    while (true) {
        co_await MoveTo(startLocalPos, there, moveDuration);
        co_await MoveTo(there, startLocalPos, moveDuration);
        if (moveDuration <= 0) co_await NextFrame();
    }
}

Routine HandTutorialAnimator::MoveTo(Vec3 from, Vec3 to, float duration) {
    auto move = [&](float t) { gameObject->SetLocalPosition(Lerp(from, to, Clamp01(t))); };
    co_await TweenSteps(duration, move);
    gameObject->SetLocalPosition(to);
}

Routine HandTutorialAnimator::ScaleTo(float target, float duration) {
    float from = gameObject->LocalScale().x;
    auto scale = [&](float s) { gameObject->SetLocalScale({s, s, 1}); };
    auto grow = [&](float t) { scale(Lerp(from, target, Clamp01(t))); };
    co_await TweenSteps(duration, grow);
    scale(target);
}
