#include "game/uifx/UIUnlockTransition.h"
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"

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

    const float start = gameObject->LocalScale().x;
    auto scale = [&](float s) { gameObject->SetLocalScale({s, s, 1}); };
    auto punch = [&](float t) { scale(start * (1 + (punchMultiplier - 1) * std::sin(Pi * Clamp01(t)))); };
    co_await TweenSteps(punchDuration, punch);
    scale(start);
    _routine = {};
    OnComplete();
}
