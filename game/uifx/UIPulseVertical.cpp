#include "game/uifx/UIPulseVertical.h"
#include "engine/base/time.h"
#include "engine/ui/rect.h"

COMPONENT(UIPulseVertical)
void UIPulseVertical::Describe(Fields& f) { FIELDS(amplitude, speed); }

void UIPulseVertical::SetHeight(float y) {
    auto* rect = RectTransform::Need(gameObject);
    rect->SetAnchoredPosition({rect->AnchoredPosition().x, y});
}

void UIPulseVertical::StartPulse() { if (!_routine) _routine = StartRoutine(Bob()); }

void UIPulseVertical::StopPulse() {
    StopRoutine(_routine);
    if (std::exchange(_bobs, false)) SetHeight(_startY);
}

Routine UIPulseVertical::Bob() {
    co_await NextFrame();                                 // a layout group places a new object at the end of its first frame
    _startY = RectTransform::Need(gameObject)->AnchoredPosition().y;
    _bobs = true;
    for (float time = Time::deltaTime;; time += Time::deltaTime) {
        SetHeight(_startY + amplitude * std::sin(time * speed));
        co_await NextFrame();
    }
}
