#include "game/uifx/UIPulse.h"
#include "game/core/Pulse.h"

COMPONENT(UIPulse)
void UIPulse::Describe(Fields& f) { FIELDS(targetRect, pulseScale, pulseDuration, pulseCurve); }

void UIPulse::Awake() {
    if (!targetRect) targetRect = gameObject;
    _initialScale = targetRect->LocalScale();
}

void UIPulse::StartPulse() {
    StopPulse();
    auto shape = [this](float t) { return Clamp01(pulseCurve.Empty() ? std::sin(Pi * t) : pulseCurve.Evaluate(t)); };
    _routine = StartRoutine(Pulse(targetRect, _initialScale, _initialScale * pulseScale, pulseDuration, Endless, shape, shape));
}

void UIPulse::StopPulse() {
    StopRoutine(_routine);
    if (targetRect) targetRect->SetLocalScale(_initialScale);
}
