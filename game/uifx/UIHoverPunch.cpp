#include "game/uifx/UIHoverPunch.h"
#include "engine/scene/object.h"
#include "game/core/Tween.h"

COMPONENT(UIHoverPunch)
void UIHoverPunch::Describe(Fields& f) { f.Add(false, "punchScale, duration, restScale", punchScale, duration, RestScale); }

void UIHoverPunch::PlayPunch(float target) {
    StopRoutine(_routine);
    _routine = StartRoutine(Swell(target));
}

Routine UIHoverPunch::Swell(float target) {
    const float start = gameObject->LocalScale().x;
    auto scale = [&](float size) { gameObject->SetLocalScale({size, size, 1}); };
    auto step = [&](float t) { scale(Lerp(start, target, std::sin(Pi * Clamp01(t)))); };
    co_await TweenSteps(duration, step);
    scale(target);
}
