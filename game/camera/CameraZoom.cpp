#include "game/camera/CameraZoom.h"

void CameraZoom::Describe(Fields& f) { SHOW(CurrentValue); }
COMPONENT(CameraZoom)

void CameraZoom::StartZoom(float from, float to, float duration, const Curve& curve, float delay, std::function<void()> onComplete) {
    StopZoom(false);
    _from = from;
    _to = to;
    _duration = std::max(duration, 0.0001f);
    _curve = curve.Empty() ? Curve::EaseInOut() : curve;
    _onComplete = std::move(onComplete);
    _delayTimer = std::max(delay, 0.f);
    _elapsed = 0;
    CurrentValue = from;
    _active = _delayTimer == 0;
    if (_active) OnZoomStarted();
}

std::optional<float> CameraZoom::Tick(float deltaTime) {
    if (!IsActive()) return std::nullopt;
    deltaTime = std::min(deltaTime, MaxZoomStep);
    if (!_active) {
        _delayTimer -= deltaTime;
        if (_delayTimer > 0) return CurrentValue;
        _delayTimer = 0;
        _active = true;
        OnZoomStarted();
        return CurrentValue;
    }
    _elapsed += deltaTime;
    float t = Clamp01(_elapsed / _duration);
    CurrentValue = Lerp(_from, _to, _curve.Evaluate(t));
    float value = CurrentValue;
    if (t >= 1) {
        _active = false;
        Complete();
        OnZoomCompleted();
    }
    return value;
}

void CameraZoom::StopZoom(bool invokeComplete) {
    if (!Stop()) return;
    if (invokeComplete) Complete();
    else _onComplete = nullptr;
}

void CameraZoom::SkipZoom() {
    if (!Stop()) return;
    CurrentValue = _to;
    OnZoomSkipped();
    Complete();
    OnZoomCompleted();
}

bool CameraZoom::Stop() {
    bool ran = IsActive();
    _active = false;
    _delayTimer = 0;
    return ran;
}

void CameraZoom::Complete() {                             // the callback may start the next zoom
    if (auto done = std::exchange(_onComplete, nullptr)) done();
}
