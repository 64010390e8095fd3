#include "game/camera/EditModeCameraController.h"
#include "engine/base/time.h"

static constexpr float ShortestZoom = 0.01f;              // seconds

void EditModeCameraSettingsSO::Describe(Fields& f) { FIELDS(zoomOutAmount, duration, curve, useUnscaledTime); }
ASSET(EditModeCameraSettingsSO)

void EditModeCameraController::Enable(bool enable) {
    if (settings) SetZoom(enable ? settings->zoomOutAmount : 0, settings->duration, settings->curve);
}

void EditModeCameraController::SetZoom(float outAmount, float duration, const Curve& curve) {
    _from = _back;
    _to = std::abs(outAmount);
    _duration = std::max(duration, ShortestZoom);
    _elapsed = 0;
    _curve = curve.Empty() ? Curve::EaseInOut() : curve;
}

void EditModeCameraController::ResetToBase() { _back = _elapsed = _duration = 0; }

void EditModeCameraController::Tick() {
    if (!IsMoving()) return;
    _elapsed += !settings || settings->useUnscaledTime ? Time::unscaledDeltaTime : Time::deltaTime;
    _back = IsMoving() ? Lerp(_from, _to, Clamp01(_curve.Evaluate(_elapsed / _duration))) : _to;
}
