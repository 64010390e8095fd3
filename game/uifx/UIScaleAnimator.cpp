#include "game/uifx/UIScaleAnimator.h"
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"
#include "game/ui/Ease.h"

static constexpr float ShortestDuration = 0.05f;

COMPONENT(UIScaleAnimator)
void UIScaleAnimator::Awake() { BaseScale = gameObject->LocalScale(); }

void UIScaleAnimator::TransitionTo(float multiplier, float duration) {
    Cancel();
    Run(Transition(duration), multiplier);
}
void UIScaleAnimator::Punch(float punchScale, float duration, Callback onComplete) {
    Cancel();
    _onComplete = std::move(onComplete);
    Run(PlayPunch(punchScale, std::max(duration, ShortestDuration)));
}
void UIScaleAnimator::PlayEntrance(float fromScale, float duration, float delay, CanvasGroup* fadeGroup, Callback onComplete) {
    Cancel();
    _onComplete = std::move(onComplete);
    _activeFadeGroup = fadeGroup;
    gameObject->SetLocalScale(BaseScale * fromScale);
    if (fadeGroup) fadeGroup->alpha = 0;
    Run(Enter(fromScale, std::max(duration, ShortestDuration), delay));
}

void UIScaleAnimator::Run(Routine animation, float endsAt) {
    StopRoutine(_activeRoutine);                          // a callback may just have started one
    _animating = true;
    _endsAt = endsAt;
    _activeRoutine = StartRoutine(std::move(animation));
    if (!_activeRoutine && _animating) Finish();          // its object is inactive
}

void UIScaleAnimator::Finish() {
    gameObject->SetLocalScale(BaseScale * _endsAt);
    Cancel();
}

void UIScaleAnimator::Cancel(bool invokeComplete) {
    StopRoutine(_activeRoutine);
    if (!invokeComplete) _onComplete = {};
    Complete();
}
void UIScaleAnimator::ResetToBase(bool invokeComplete) {
    Cancel(invokeComplete);
    gameObject->SetLocalScale(BaseScale);
}

void UIScaleAnimator::Complete() {
    _activeRoutine = {};
    _animating = false;
    if (_activeFadeGroup) _activeFadeGroup->alpha = 1;
    _activeFadeGroup = nullptr;
    if (auto onComplete = std::exchange(_onComplete, {})) onComplete();
}

// Each follows the base scale, which a carousel goes on changing meanwhile.

Routine UIScaleAnimator::Transition(float duration) {
    const Vec3 from = gameObject->LocalScale();
    auto step = [&](float t) { gameObject->SetLocalScale(Lerp(from, BaseScale * _endsAt, Ease::OutQuad(Clamp01(t)))); };
    co_await TweenSteps(duration, step);
    gameObject->SetLocalScale(BaseScale * _endsAt);
    Complete();
}

Routine UIScaleAnimator::PlayPunch(float punchScale, float duration) {
    auto step = [&](float t) { gameObject->SetLocalScale(BaseScale * Lerp(1.f, punchScale, std::sin(Pi * t))); };
    co_await TweenSteps(duration, step);
    gameObject->SetLocalScale(BaseScale);
    Complete();
}

Routine UIScaleAnimator::Enter(float fromScale, float duration, float delay) {
    if (delay > 0) co_await RealSeconds{delay};
    auto step = [&](float t) {
        const float way = Ease::OutCubic(Clamp01(t));
        gameObject->SetLocalScale(Lerp(BaseScale * fromScale, BaseScale, way + 0.06f * std::sin(Pi * way)));   // a little too far, and back
        if (_activeFadeGroup) _activeFadeGroup->alpha = way;
    };
    co_await TweenSteps(duration, step);
    gameObject->SetLocalScale(BaseScale);
    Complete();
}
