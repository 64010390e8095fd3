// Bobs up and down from `StartPulse` to `StopPulse`. In game time.
#pragma once
#include "engine/scene/component.h"

class UIPulseVertical final : public Component {
public:
    float amplitude = 20, speed = 2;                      // canvas units; radians a second
    void StartPulse();
    void StopPulse();
    void OnDisable() override { StopPulse(); }
    void Describe(Fields& f);
private:
    Routine Bob();
    void SetHeight(float y);
    float _startY = 0;
    bool _bobs = false;
    RoutineHandle _routine;
};
