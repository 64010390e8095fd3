#include "game/core/TimeManager.h"
#include "engine/base/time.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"
#include "game/core/Tween.h"

namespace {
constexpr float MinTimeScale = 0.0001f;
constexpr float MinDebugScale = 0.01f;
constexpr float MinTransition = 0.01f;                    // seconds
}

void TimeManager::Awake() {
    if (!BecomeInstance(this)) return;
    ServiceLocator::Register<ITimeService>(this);
    ResetTimeScale();
}

float TimeManager::TimeScale() const { return Time::timeScale; }

void TimeManager::Apply() {
    float scale = _baseScale * _factors.Product() * _debugScale, old = Time::timeScale;
    Time::timeScale = scale;
    Time::fixedDeltaTime = std::max(scale, MinTimeScale) * PhysicsStep;
    if (std::abs(scale - old) > MinTimeScale) OnTimeScaleChanged(scale);
}

// ---- pauses ----

void TimeManager::PauseGame() {
    _pauseRequestCount++;
    if (_isPaused) return;
    if (!_smoothScaleRoutine) _previousBaseScale = _baseScale;   // during a transition it already holds the target
    StopSmoothTransition();
    _baseScale = 0;
    _isPaused = true;
    Apply();
    OnPauseStateChanged(true);
}

void TimeManager::ResumeGame() {
    if (_pauseRequestCount > 0 && --_pauseRequestCount > 0) return;   // others still want the pause
    Unpause();
}

void TimeManager::ForceResume() {
    _pauseRequestCount = 0;
    Unpause();
}

void TimeManager::Unpause() {
    if (!_isPaused) return;
    _isPaused = false;
    _baseScale = _previousBaseScale;
    Apply();
    OnPauseStateChanged(false);
}

void TimeManager::ResetTimeScale() {
    StopSmoothTransition();
    _isPaused = false;
    _pauseRequestCount = 0;
    _factors.Clear();
    _baseScale = _previousBaseScale = _debugScale = 1;
    Apply();
}

// ---- the scale ----

void TimeManager::SetTimeScale(float scale) {
    StopSmoothTransition();
    scale = std::max(scale, 0.f);
    if (scale > 0) _previousBaseScale = scale;
    if (_isPaused) return;
    _baseScale = scale;
    Apply();
}

void TimeManager::SetTimeScaleSmooth(float targetScale, float duration) {
    if (_isPaused) return;
    StopSmoothTransition();
    _previousBaseScale = std::max(targetScale, 0.f);
    _smoothScaleRoutine = StartRoutine(SmoothScale(_previousBaseScale, std::max(duration, MinTransition)));
}

Routine TimeManager::SmoothScale(float target, float duration) {
    float start = _baseScale;
    auto step = [&](float t) {
        _baseScale = Lerp(start, target, Clamp01(t));
        Apply();
    };
    co_await TweenSteps(duration, step);
    _baseScale = target;
    Apply();
}

void TimeManager::SetTimeFactor(const std::string& name, float factor) {
    _factors.Set(name, factor);
    Apply();
}

void TimeManager::RemoveTimeFactor(const std::string& name) {
    if (_factors.Remove(name)) Apply();
}

void TimeManager::SetDebugSlowMo(float scale) {
    _debugScale = Clamp(scale, MinDebugScale, 1.f);
    Apply();
}

void TimeManager::DisableDebugSlowMo() {
    _debugScale = 1;
    Apply();
}

void TimeManager::Describe(Fields& f) { SHOW(_baseScale, _debugScale, _isPaused, _pauseRequestCount); }
COMPONENT(TimeManager)
