#include "game/uifx/UIHoverPunch.h"
#include "engine/scene/object.h"
#include "game/core/Tween.h"

COMPONENT(UIHoverPunch)
void UIHoverPunch::Describe(Fields& f) { f.Add(false, "punchScale, duration, restScale", punchScale, duration, RestScale); }

void UIHoverPunch::PlayPunch(float target) {
    StopRoutine(_routine);
    _target = target;
    _routine = StartRoutine(Swell(target));
    if (!_routine) Settle();                              // the pointer leaves what was just switched off
}

void UIHoverPunch::Settle() {
    StopRoutine(_routine);
    if (_target) gameObject->SetLocalScale({*_target, *_target, 1});
    _target = {};
}

Routine UIHoverPunch::Swell(float target) {
    const float start = gameObject->LocalScale().x;
    auto step = [&](float t) {
        const float size = Lerp(start, target, std::sin(Pi * Clamp01(t)));
        gameObject->SetLocalScale({size, size, 1});
    };
    co_await TweenSteps(duration, step);
    Settle();
}
