#include "game/run/OutroSequence.h"
#include "engine/draw/camera.h"
#include "engine/ui/image.h"
#include "game/camera/CameraManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/TimeManager.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/level/background/BackgroundManager.h"

namespace {
constexpr float ShortestOutro = 0.1f, ShortestFade = 0.01f;
constexpr float ShakeFrequency = 20;
constexpr float ShortZoom = 0.3f;                         // seconds of the way back when the outro is cut short
}

void OutroSettingsSO::OnValidate() {
    duration = std::max(ShortestOutro, duration);
    for (float* wait : {&delay, &dissolveDelay, &fadeDelay}) *wait = std::max(0.f, *wait);
    for (float* fade : {&fadeDuration, &slowMotionTransitionDuration}) *fade = std::max(ShortestFade, *fade);
    if (curve.Empty()) curve = Curve::EaseInOut();
}

void OutroSequence::Awake() {
    CameraSequence::Awake();
    ShowFade(0);
}

// ---- from its start to its end ----

void OutroSequence::Play(IPlayerController* player, std::function<void()> onComplete) {
    if (!settings) Logger::LogWarning("[OutroSequence] No settings assigned.", Tags::System);
    else if (const OutroSettingsSO& s = *settings; s.enabled) {
        _player = player;
        auto* cameras = CameraManager::Instance.get();    // in a high jump, it puts the camera farther back than its own z
        float startZ = cameras ? cameras->SegmentZoom().CurrentZ() : FindCamera() ? targetCamera->gameObject->Position().z : 0;
        return Play(startZ, s.endZ, s.duration, s.curve, s.useUnscaledTime, s.delay, std::move(onComplete));
    }
    if (onComplete) onComplete();
}

void OutroSequence::Play(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay,
                         std::function<void()> onComplete) {
    Stop();
    Move(startZ, endZ, duration, curve, useUnscaledTime, delay, std::move(onComplete));
}

void OutroSequence::OnSetOff() {
    OnOutroStarted();
    if (!settings) return;
    const OutroSettingsSO& s = *settings;
    PlaySfx(s.outroSound.get());
    _time = StartRoutine(BendTime());
    if (s.enableCameraZoom) _zooming = StartRoutine(ZoomIn());
    if (s.enableCameraShake) ShakeCamera(ShakeChannel::General, s.shakeIntensity, s.shakeDuration, ShakeFrequency);
    if (s.enableBackgroundDim && BackgroundManager::Instance) {
        BackgroundManager::Instance->ShowDim(s.backgroundDimTarget, s.backgroundDimFade);
        OnBackgroundDimStarted();
    }
    if (s.matrixRainPrefab) StartRain();
    if (s.blockPlayerInput && _player) _leading = StartRoutine(LeadPlayer());
    TryFade();
}

void OutroSequence::Skip() {
    const bool wasPlaying = IsPlaying();
    EndEffects();
    if (settings && settings->enableScreenFade) ShowFade(1);
    OnOutroSkipped();
    if (wasPlaying) SkipMoving();
    else OnOutroCompleted();
}

void OutroSequence::Stop() {
    StopMoving();
    EndEffects();
    ShowFade(0);
    _fadeTriggered = false;
}

void OutroSequence::EndEffects() {
    for (auto* routine : {&_time, &_zooming, &_leading, &_fade}) StopRoutine(*routine);
    if (auto* time = TimeManager::Instance.get(); time && std::exchange(_timeScaleModified, false)) {
        time->StopSmoothTransition();
        time->SetTimeScale(1);
    }
    ZoomOut(ShortZoom);
    if (_matrixRainInstance) Destroy(_matrixRainInstance.get());
    if (std::exchange(_inputBlocked, false) && _player) _player->EnableAutoMode(false);
    if (settings && settings->enableBackgroundDim && BackgroundManager::Instance) BackgroundManager::Instance->HideDim(settings->backgroundDimFade);
}

// ---- its effects ----

Routine OutroSequence::BendTime() {
    auto* time = TimeManager::Instance.get();
    if (!time) co_return;
    if (settings->enableHitStop && settings->hitStopDuration > 0) {
        _timeScaleModified = true;
        time->SetTimeScale(0);
        co_await RealSeconds{settings->hitStopDuration};
        time->SetTimeScale(1);
    }
    if (!settings->enableSlowMotion) co_return;
    _timeScaleModified = true;
    OnSlowMotionStarted();
    time->SetTimeScaleSmooth(settings->slowMotionScale, settings->slowMotionTransitionDuration);
}

Routine OutroSequence::ZoomIn() {
    auto* cameras = CameraManager::Instance.get();
    if (!cameras) co_return;
    _zoomApplied = true;
    cameras->Approach(settings->zoomInZ - cameras->BaseZ(), settings->zoomInDuration);
    co_await RealSeconds{settings->zoomOutDelay > 0 ? settings->zoomOutDelay : settings->duration};
    ZoomOut(settings->zoomOutDuration);
}

void OutroSequence::ZoomOut(float duration) {
    if (std::exchange(_zoomApplied, false) && CameraManager::Instance) CameraManager::Instance->Approach(0, duration);
}

void OutroSequence::StartRain() {
    Vec3 eye = targetCamera->gameObject->Position();
    auto* background = BackgroundManager::Instance.get();
    _matrixRainInstance = Instantiate(settings->matrixRainPrefab.get(), {eye.x, eye.y}, Quat(), background ? background->gameObject : nullptr);
    if (settings->matrixRainDuration > 0) Destroy(_matrixRainInstance.get(), settings->matrixRainDuration);
    OnMatrixRainStarted();
}

Routine OutroSequence::LeadPlayer() {
    _inputBlocked = true;
    _player->EnableAutoMode(true);
    co_await RealSeconds{settings->inputBlockDuration > 0 ? settings->inputBlockDuration : settings->duration};
    _inputBlocked = false;
    if (_player) _player->EnableAutoMode(false);
}

void OutroSequence::TryFade() {
    if (_fadeTriggered || !settings || !settings->enableScreenFade || !fadeOverlay || _elapsed < settings->fadeDelay) return;
    _fadeTriggered = true;
    OnFadeStarted();
    _fade = StartRoutine(Fade());
}

Routine OutroSequence::Fade() {
    auto step = [this](float t) { ShowFade(Clamp01(t)); };
    co_await TweenSteps(settings->fadeDuration, step, settings->useUnscaledTime);
}

void OutroSequence::ShowFade(float alpha) {
    if (!fadeOverlay) return;
    fadeOverlay->gameObject->SetActive(alpha > 0);
    fadeOverlay->color = (settings ? settings->fadeColor : fadeOverlay->color).WithAlpha(alpha);
}

void OutroSequence::Describe(Fields& f) {
    CameraSequence::Describe(f);
    FIELDS(settings, fadeOverlay);
    SHOW(_timeScaleModified, _zoomApplied, _inputBlocked, _fadeTriggered);
}
COMPONENT(OutroSequence)

void OutroSettingsSO::Describe(Fields& f) {
    FIELDS(enabled, endZ, duration, delay, curve, useUnscaledTime, outroSound, enableHitStop, hitStopDuration, enableSlowMotion, slowMotionScale,
           slowMotionTransitionDuration, enableCameraShake, shakeIntensity, shakeDuration, enableBackgroundDim, backgroundDimTarget, backgroundDimFade,
           matrixRainPrefab, matrixRainDuration, blockPlayerInput, inputBlockDuration, enableScreenFade, fadeColor, fadeDelay, fadeDuration,
           enableCameraZoom, zoomInZ, zoomInDuration, zoomOutDuration, zoomOutDelay, enablePlayerDissolve, dissolveDelay, dissolveDuration);
}
ASSET(OutroSettingsSO)
