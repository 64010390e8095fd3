#include "game/run/IntroSequence.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "game/camera/CameraManager.h"
#include "game/camera/CameraZoom.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/player/PlayerVfxController.h"

static constexpr float ShortestIntro = 0.1f, DissolveWhenSkipped = 0.1f;

void IntroSettingsSO::OnValidate() {
    duration = std::max(ShortestIntro, duration);
    delay = std::max(0.f, delay);
    dissolveDelay = std::max(0.f, dissolveDelay);
    if (curve.Empty()) curve = Curve::EaseInOut();
}

void IntroSequence::Awake() { FindCamera(); }

bool IntroSequence::FindCamera() {
    if (!targetCamera && autoFindCamera) targetCamera = Camera::Main();
    return bool(targetCamera);
}

void IntroSequence::Play(float endZ, PlayerVfxController* playerVfx, std::function<void()> onComplete) {
    if (!settings) Logger::LogWarning("[IntroSequence] No settings assigned.", Tags::System);
    else {
        _playerVfx = playerVfx;
        if (playerVfx && settings->enablePlayerDissolve) playerVfx->SetDissolveAmount(1);
        const IntroSettingsSO& s = *settings;
        if (s.enabled) return Play(s.startZ, endZ, s.duration, s.curve, s.useUnscaledTime, s.delay, std::move(onComplete));
        if (playerVfx && s.enablePlayerDissolve) playerVfx->DissolveIn(s.dissolveDuration);
    }
    if (onComplete) onComplete();
}

void IntroSequence::Play(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay,
                         std::function<void()> onComplete) {
    Stop();
    if (!FindCamera()) {
        Logger::LogWarning("[IntroSequence] No target camera available.", Tags::System);
        if (onComplete) onComplete();
        return;
    }
    if (!_zoom) {
        _zoom = gameObject->AddComponent<CameraZoom>();
        _zoom->OnZoomStarted.Add(this, &IntroSequence::HandleStart);
    }
    _onComplete = std::move(onComplete);
    _unscaled = useUnscaledTime;
    ApplyZ(startZ);
    _zoom->StartZoom(startZ, endZ, duration, curve, delay, [this, endZ] { Finish(endZ); });
}

void IntroSequence::Update() {
    if (!IsPlaying()) return;
    float dt = _unscaled ? Time::unscaledDeltaTime : Time::deltaTime;
    std::optional<float> z = _zoom->Tick(dt);
    if (!z) return;
    ApplyZ(*z);
    _elapsed += std::min(dt, CameraZoom::MaxZoomStep);
    TryDissolve();
}

void IntroSequence::HandleStart() {
    OnIntroStarted();
    if (settings) PlaySfx(settings->introSound.get());
    TryDissolve();
}

void IntroSequence::Finish(float endZ) {
    ApplyZ(endZ);
    if (auto done = std::exchange(_onComplete, nullptr)) done();
    OnIntroCompleted();
}

void IntroSequence::Skip() {
    if (!IsPlaying()) return;
    if (!_dissolveTriggered) Dissolve(DissolveWhenSkipped);
    OnIntroSkipped();
    _zoom->SkipZoom();
}

void IntroSequence::Stop() {
    if (_zoom) _zoom->StopZoom(false);
    _onComplete = nullptr;
    _dissolveTriggered = false;
    _elapsed = 0;
}

// ---- the character ----

void IntroSequence::TryDissolve() {
    if (_dissolveTriggered || !settings || _elapsed < settings->dissolveDelay) return;
    Dissolve(settings->dissolveDuration);
}

void IntroSequence::Dissolve(float duration) {
    if (!settings || !settings->enablePlayerDissolve || !_playerVfx) return;
    _dissolveTriggered = true;
    OnDissolveStarted();
    _playerVfx->DissolveIn(duration);
}

// ---- the camera ----

void IntroSequence::ApplyZ(float z) {
    if (auto* cameras = CameraManager::Instance.get()) return cameras->SetZoomImmediate(z);
    Vec3 place = targetCamera->gameObject->Position();
    targetCamera->gameObject->SetPosition({place.x, place.y, z});
}

bool IntroSequence::IsPlaying() const { return _zoom && _zoom->IsActive(); }
float IntroSequence::CurrentZ() const { return _zoom ? _zoom->CurrentValue : 0; }

void IntroSequence::Describe(Fields& f) { FIELDS(settings, targetCamera, autoFindCamera); SHOW(_elapsed, _dissolveTriggered); }
COMPONENT(IntroSequence)

void IntroSettingsSO::Describe(Fields& f) {
    FIELDS(enabled, startZ, duration, delay, curve, useUnscaledTime, introSound, enablePlayerDissolve, dissolveDelay, dissolveDuration);
}
ASSET(IntroSettingsSO)
