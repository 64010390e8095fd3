#include "game/uifx/UIUnlockTransition.h"
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"
#include "game/ui/UIAnimator.h"

COMPONENT(UIUnlockTransition)
void UIUnlockTransition::Describe(Fields& f) { FIELDS(fadeDuration, fadeOutTargets, punchMultiplier, punchDuration); }

void UIUnlockTransition::Play(bool animated) {
    if (!animated || !gameObject->ActiveInHierarchy()) return ApplyImmediate();
    Settle();
    _playing = true;
    _open = false;
    _routine = StartRoutine(Transition());
}

void UIUnlockTransition::ApplyImmediate() {
    Open();
    Finish();
}

void UIUnlockTransition::OnDisable() {
    if (!_playing) return;
    if (!_open) Open();
    Finish();
}

void UIUnlockTransition::Settle() {
    StopRoutine(_routine);
    if (_restScale) gameObject->SetLocalScale(*_restScale);
    _restScale = {};
}

void UIUnlockTransition::Open() {
    _open = true;
    for (auto& target : fadeOutTargets) if (target) target->SetActive(false);
    for (auto& group : _fading) if (group) Destroy(group.get());
    _fading.clear();
    OnMidpoint();
}

void UIUnlockTransition::Finish() {
    Settle();
    _playing = false;
    OnComplete();
}

Routine UIUnlockTransition::Transition() {
    for (auto& target : fadeOutTargets) if (target && target->ActiveSelf()) _fading.push_back(target->GetOrAddComponent<CanvasGroup>());
    auto fade = [&](float t) { for (auto& group : _fading) if (group) group->alpha = 1 - t; };
    fade(0);
    co_await TweenSteps(fadeDuration, fade);
    Open();

    _restScale = gameObject->LocalScale();
    Routine punch = UIAnimator::AnimatePunch(RectTransform::Need(gameObject), punchMultiplier, punchDuration);
    co_await std::move(punch);
    Finish();
}
