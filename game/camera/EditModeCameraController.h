// Moves the run's camera back while something is placed, and in again afterwards.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"

class EditModeCameraSettingsSO final : public Asset {
public:
    float zoomOutAmount = 2;                              // units
    float duration = 0.2f;                                // seconds
    Curve curve = Curve::EaseInOut();
    bool useUnscaledTime = true;
    void Describe(Fields& f);
};

class EditModeCameraController {
public:
    Ref<EditModeCameraSettingsSO> settings;               // none: it stays where it is

    void Enable(bool enable);
    void SetZoom(float outAmount, float duration, const Curve& curve);
    void ResetToBase();                                   // moves the camera forward again, at once
    void Tick();
    float Back() const { return _back; }                  // how far back the camera has gone, in units
    bool IsMoving() const { return _elapsed < _duration; }
private:
    float _back = 0, _from = 0, _to = 0, _duration = 0, _elapsed = 0;
    Curve _curve;
};
