#include "game/uifx/UIUnlockTransition.h"
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"
#include "game/ui/UIAnimator.h"

COMPONENT(UIUnlockTransition)
void UIUnlockTransition::Describe(Fields& f) { FIELDS(fadeDuration, fadeOutTargets, punchMultiplier, punchDuration); }

void UIUnlockTransition::Play(bool animated) {
    if (!animated || !gameObject->ActiveInHierarchy()) return ApplyImmediate();
    StopRoutine(_routine);
    _routine = StartRoutine(Transition());
}

void UIUnlockTransition::ApplyImmediate() {
    DisableFadeTargets();
    OnMidpoint();
    OnComplete();
}

void UIUnlockTransition::DisableFadeTargets() { for (auto& target : fadeOutTargets) if (target) target->SetActive(false); }

Routine UIUnlockTransition::Transition() {
    std::vector<Ref<CanvasGroup>> fading;
    for (auto& target : fadeOutTargets) if (target && target->ActiveSelf()) fading.push_back(target->GetOrAddComponent<CanvasGroup>());
    auto fade = [&](float t) { for (auto& group : fading) group->alpha = 1 - Clamp01(t); };
    fade(0);
    co_await TweenSteps(fadeDuration, fade);
    DisableFadeTargets();
    for (auto& group : fading) Destroy(group.get());
    OnMidpoint();

    Routine punch = UIAnimator::AnimatePunch(RectTransform::Need(gameObject), punchMultiplier, punchDuration);
    co_await std::move(punch);
    _routine = {};
    OnComplete();
}
