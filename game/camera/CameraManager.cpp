#include "game/camera/CameraManager.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "game/camera/CameraFollow.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"
#include "game/core/Tween.h"
#include "game/core/ViewEdges.h"
#include "game/level/LevelGenerator.h"

static constexpr float RoadBehind = 1;                    // units from the player back to where he surely hasn't run off an edge yet
static constexpr float RoadAhead = 7;                     // units before him where he may land: the shortest jump
static constexpr float UsualShakeDamping = 0.15f;         // with much more it is over after two frames

void CameraSettingsSO::Describe(Fields& f) { FIELDS(baseOffset, minY, maxY); }
ASSET(CameraSettingsSO)

void CameraManager::Describe(Fields& f) {
    FIELDS(gameplayCamera, uiCamera, cameraSettings, cameraFollowComponent, cameraShakeBehaviour, editZoom);
    SHOW(_state, _segmentZoomEnabled);
}
COMPONENT(CameraManager)

void CameraManager::Awake() {
    if (!BecomeInstance(this)) return;
    ServiceLocator::Register<ICameraService>(this);

    if (!cameraFollowComponent) cameraFollowComponent = GetComponent<CameraFollow>();
    if (!cameraShakeBehaviour) cameraShakeBehaviour = GetComponent<CameraShake>();
    if (gameplayCamera) {
        _lastFollowPos = gameplayCamera->gameObject->Position();
        if (cameraFollowComponent) cameraFollowComponent->InitializeAt(_lastFollowPos);
    }
    _segmentZoomController = SegmentZoomController(BaseZ());
    _editZoom.settings = editZoom;
    if (cameraShakeBehaviour) {
        cameraShakeBehaviour->OnShakeStarted.Add(this, &CameraManager::RelayShakeStarted);
        cameraShakeBehaviour->OnShakeEnded.Add(this, &CameraManager::RelayShakeEnded);
    }
}

// ---- the frame ----

void CameraManager::LateUpdate() {
    bool anyShake = cameraShakeBehaviour && cameraShakeBehaviour->HasActiveShakes();   // one that ends in this frame still counts

    // distance
    IRun* run = IRun::Current();
    IPlayerController* player = run ? run->GetPlayer() : nullptr;
    if (_segmentZoomEnabled && _state == CameraState::Gameplay && player)
        _segmentZoomController.Tick(Time::deltaTime, player->SceneObject(), LevelGenerator::Instance.get());
    _editZoom.Tick();

    if (_state != CameraState::Manual) {
        // follow
        Vec3 shakeOffset;
        float distance = 1;
        if (CameraFollow* follow = cameraFollowComponent.get()) {
            CameraFollow::Surroundings around{.isOnGround = player && player->IsGrounded()};
            if (auto* level = LevelGenerator::Instance.get(); level && player) {
                const float x = player->SceneObject()->Position().x;
                around.roadBelow = level->LowestGround(x - 2 * RoadBehind, x - RoadBehind);
                around.roadAhead = level->LowestGround(x, x + RoadAhead);
            }
            if (gameplayCamera) {
                const float halfHeight = ViewEdgeY(*gameplayCamera, 1) - gameplayCamera->gameObject->Position().y;
                around.viewAbove = halfHeight + BaseOffset().y;
                around.viewBelow = halfHeight - BaseOffset().y;
            }
            bool unscaled = follow->settings && follow->settings->useUnscaledTime;
            follow->UpdateFollow(unscaled ? Time::unscaledDeltaTime : Time::deltaTime,
                                 gameplayCamera ? gameplayCamera->gameObject->Position() : _lastFollowPos, around);
            _lastFollowPos = follow->LastFollowPosition();
            distance = follow->Distance();
        }

        // shake, in real time
        if (cameraShakeBehaviour) {
            cameraShakeBehaviour->UpdateShakes(Time::unscaledDeltaTime);
            shakeOffset = cameraShakeBehaviour->ShakeOffset;
        }

        // all together
        if (gameplayCamera) {
            Vec3 place = _lastFollowPos + shakeOffset + BaseOffset() + _sway;
            gameplayCamera->gameObject->SetPosition({place.x, place.y, _segmentZoomController.CurrentZ() * distance - _editZoom.Back() + _approach});
            gameplayCamera->gameObject->SetLocalRotation(Quat::Angle(_swayRoll + (anyShake ? cameraShakeBehaviour->ShakeRoll : 0)));
        }
    }

    // idle, until something wakes it up
    bool follows = cameraFollowComponent && cameraFollowComponent->HasActiveFollow();
    bool shakes = cameraShakeBehaviour && cameraShakeBehaviour->HasActiveShakes();
    if (!follows && !shakes && !_editZoom.IsMoving() && _state != CameraState::Intro) SetEnabled(false);
}

void CameraManager::SetState(CameraState state) {
    _state = state;
    WakeUp();
}

// ---- follow ----

CameraFollow* CameraManager::FollowComponent() const { return cameraFollowComponent.get(); }

void CameraManager::EnableFollow(bool enabled) {
    if (cameraFollowComponent) cameraFollowComponent->followEnabled = enabled;
    WakeUp();
}

void CameraManager::SetFollowTarget(GameObject* target, bool snap) {
    if (!cameraFollowComponent) return;
    cameraFollowComponent->SetFollowTarget(target, snap, gameplayCamera ? gameplayCamera->gameObject->Position() : _lastFollowPos);
    cameraFollowComponent->followEnabled = true;
    OnFollowTargetChanged(nullptr, target);
    WakeUp();
}

void CameraManager::MoveTowardY(float targetY, float speed, float deltaTime) {
    SetCameraY(Lerp(GetCameraY(), targetY, Clamp01(speed * deltaTime)));
}

void CameraManager::SetCameraY(float y) {
    if (!gameplayCamera) return;
    Vec3 place = gameplayCamera->gameObject->Position();
    gameplayCamera->gameObject->SetPosition({place.x, y, place.z});
    if (!cameraFollowComponent) return;
    Vec3 follow = cameraFollowComponent->LastFollowPosition();
    cameraFollowComponent->InitializeAt({follow.x, y - BaseOffset().y, follow.z});
}

float CameraManager::GetCameraY() const { return gameplayCamera ? gameplayCamera->gameObject->Position().y : 0; }

// ---- cameras ----

Camera* CameraManager::GameplayCam() const { return gameplayCamera.get(); }
Camera* CameraManager::UICamera() const { return uiCamera.get(); }

void CameraManager::SetGameplayCamera(Camera* camera, bool cacheValues) {
    if (!camera || gameplayCamera == camera) return;
    gameplayCamera = camera;
    if (cacheValues) _lastFollowPos = camera->gameObject->Position();
    OnGameplayCameraChanged(camera);
    WakeUp();
}

void CameraManager::SetUICamera(Camera* camera) { if (camera) uiCamera = camera; }

Vec3 CameraManager::WorldToScreenPoint(Vec3 world) const {
    const Camera* camera = gameplayCamera ? gameplayCamera.get() : uiCamera.get();
    return camera ? camera->WorldToScreen(world) : Vec3();
}

Vec3 CameraManager::ScreenToWorldPoint(Vec3 screen) const {
    const Camera* camera = gameplayCamera ? gameplayCamera.get() : uiCamera.get();
    return camera ? camera->ScreenToWorld(screen) : Vec3();
}

// ---- distance ----

void CameraManager::EnableSegmentZoom(bool enabled) {
    _segmentZoomEnabled = enabled;
    if (!enabled) _segmentZoomController.SetZoomImmediate(BaseZ());
}

void CameraManager::ForceZoom(float z, float duration) {
    _segmentZoomController.ForceZoom(z, duration);
    WakeUp();
}

void CameraManager::ResetZoom(float duration) {
    _segmentZoomController.ResetToBase(duration);
    WakeUp();
}

void CameraManager::SetZoomImmediate(float z) { _segmentZoomController.SetZoomImmediate(z); }

void CameraManager::SetEditZoom(bool enabled) {
    if (_state == (enabled ? CameraState::Gameplay : CameraState::EditMode)) _state = enabled ? CameraState::EditMode : CameraState::Gameplay;
    _editZoom.Enable(enabled);
    WakeUp();
}

// ---- shake ----

void CameraManager::Shake(ShakeChannel channel, float intensity, float duration, float frequency, float damping) {
    if (cameraShakeBehaviour) cameraShakeBehaviour->Shake(channel, intensity, duration, frequency, damping);
    WakeUp();
}

void CameraManager::Shake(float intensity, float duration, float frequency, float damping) {
    Shake(ShakeChannel::General, intensity, duration, frequency, damping);
}

void CameraManager::Shake(const CameraShakeConfigSO* config) {
    if (config && config->IsValid()) Shake(config->channel, config->intensity, config->duration, config->frequency, config->damping);
}

void CameraManager::Shake(ShakeChannel channel, float intensity, float duration) { ShakeCamera(channel, intensity, duration); }

void ShakeCamera(ShakeChannel channel, float intensity, float duration, float frequency) {
    if (auto* cameras = CameraManager::Instance.get()) cameras->Shake(channel, intensity, duration, frequency, UsualShakeDamping);
}

void CameraManager::SetSway(Vec2 offset, float roll) {
    _sway = offset;
    _swayRoll = roll;
    WakeUp();
}

void CameraManager::Approach(float units, float duration) {
    StopRoutine(_approaching);
    _approaching = StartRoutine(ComeCloser(units, duration));
}

Routine CameraManager::ComeCloser(float units, float duration) {
    const float from = _approach;
    auto step = [&](float t) {
        _approach = Lerp(from, units, (1 - std::cos(t * Pi)) / 2);
        WakeUp();
    };
    co_await TweenSteps(duration, step);
    step(1);
}

void CameraManager::StopAllShakes() { if (cameraShakeBehaviour) cameraShakeBehaviour->StopAllShakes(); }
void CameraManager::StopShake(ShakeChannel channel) { if (cameraShakeBehaviour) cameraShakeBehaviour->StopShake(channel); }
