#include "game/run/CameraSequence.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "game/camera/CameraManager.h"
#include "game/camera/CameraZoom.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"

void CameraSequence::Describe(Fields& f) { FIELDS(targetCamera, autoFindCamera); SHOW(_elapsed); }

bool CameraSequence::FindCamera() {
    if (!targetCamera && autoFindCamera) targetCamera = Camera::Main();
    return bool(targetCamera);
}

void CameraSequence::Move(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay,
                          std::function<void()> onComplete) {
    if (!FindCamera()) {
        Logger::LogWarning("[" + TypeName(typeid(*this).name()) + "] No target camera available.", Tags::System);
        if (onComplete) onComplete();
        return;
    }
    if (!_zoom) {
        _zoom = gameObject->AddComponent<CameraZoom>();
        _zoom->OnZoomStarted.Add(this, &CameraSequence::HandleStart);
    }
    _onComplete = std::move(onComplete);
    _unscaled = useUnscaledTime;
    ApplyZ(startZ);
    _zoom->StartZoom(startZ, endZ, duration, curve, delay, [this, endZ] { Finish(endZ); });
}

void CameraSequence::Update() {
    if (!IsPlaying() || (IRun::Current() && IRun::Current()->State == GameplayState::Paused)) return;
    float dt = _unscaled ? Time::unscaledDeltaTime : Time::deltaTime;
    std::optional<float> z = _zoom->Tick(dt);
    if (!z) return;
    ApplyZ(*z);
    _elapsed += std::min(dt, CameraZoom::MaxZoomStep);
    OnStep();
}

void CameraSequence::Finish(float endZ) {
    ApplyZ(endZ);
    if (auto done = std::exchange(_onComplete, nullptr)) done();
    OnArrived();
}

void CameraSequence::StopMoving() {
    if (_zoom) _zoom->StopZoom(false);
    _onComplete = nullptr;
    _elapsed = 0;
}

void CameraSequence::SkipMoving() { _zoom->SkipZoom(); }

void CameraSequence::ApplyZ(float z) {
    if (auto* cameras = CameraManager::Instance.get()) return cameras->SetZoomImmediate(z);
    Vec3 place = targetCamera->gameObject->Position();
    targetCamera->gameObject->SetPosition({place.x, place.y, z});
}

bool CameraSequence::IsPlaying() const { return _zoom && _zoom->IsActive(); }
float CameraSequence::CurrentZ() const { return _zoom ? _zoom->CurrentValue : 0; }
