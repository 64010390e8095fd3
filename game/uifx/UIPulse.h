// Lets something swell and shrink for ever while it is enabled. On real time.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class UIPulse final : public Component {
public:
    Ref<GameObject> targetRect;                           // none: its own object
    float pulseScale = 1.15f, pulseDuration = 0.6f;       // the duration of each half
    Curve pulseCurve;                                     // the curve of each half. It has to rise from 0 to 1, or the size jumps

    void StartPulse();
    void StopPulse();

    void Awake() override;
    void OnEnable() override { StartPulse(); }
    void OnDisable() override { StopPulse(); }
    void Describe(Fields& f);
private:
    Vec3 _initialScale{1, 1, 1};
    RoutineHandle _routine;
};
