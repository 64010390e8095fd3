// The run's camera: every frame it puts the follow position, the shake and the distance together. It never moves sideways,
// as the world scrolls past the player.
#pragma once
#include "game/camera/CameraShake.h"
#include "game/camera/EditModeCameraController.h"
#include "game/camera/SegmentZoomController.h"
#include "game/core/ICameraService.h"

class Camera;
class CameraFollow;

ENUM(CameraState, Gameplay, EditMode, Manual, Intro)

class CameraSettingsSO : public Asset {
public:
    Vec3 baseOffset{0, 2, -10};                           // counted from what the camera follows. z is its distance at rest
    float minY = 0, maxY = 0;                             // has no effect
    void Describe(Fields& f);
};

class CameraManager : public Component, public ICameraService {
public:
    static inline Ref<CameraManager> Instance;

    // ---- cameras ----
    Camera* GameplayCam() const override;
    Camera* UICamera() const override;
    void SetGameplayCamera(Camera* camera, bool cacheValues);
    void SetUICamera(Camera* camera);
    Vec3 WorldToScreenPoint(Vec3 world) const;
    Vec3 ScreenToWorldPoint(Vec3 screen) const;

    // ---- follow ----
    CameraState State() const { return _state; }
    bool IsIntroActive() const { return _state == CameraState::Intro; }
    void SetState(CameraState state) override;
    void EnableFollow(bool enabled);
    void SetFollowTarget(GameObject* target, bool snap) override;
    CameraFollow* FollowComponent() const;
    // This puts the camera at a height by hand. The follow goes on from there.
    void MoveTowardY(float targetY, float speed, float deltaTime);
    void SetCameraY(float y);
    float GetCameraY() const;

    // ---- distance ----
    CameraSettingsSO* Settings() const { return cameraSettings.get(); }
    Vec3 BaseOffset() const { return cameraSettings ? cameraSettings->baseOffset : Vec3{0, 1, -10}; }
    float BaseZ() const { return BaseOffset().z; }
    SegmentZoomController& SegmentZoom() { return _segmentZoomController; }
    void EnableSegmentZoom(bool enabled);
    void ForceZoom(float z, float duration);
    void ResetZoom(float duration);
    void SetZoomImmediate(float z);
    void SetEditZoom(bool enabled);                       // moves the camera further back, in addition to all else
    void Approach(float units, float duration);           // brings it closer within these seconds, also in addition, until it is called with 0

    // ---- shake ----
    void Shake(ShakeChannel channel, float intensity, float duration, float frequency, float damping);
    void Shake(float intensity, float duration, float frequency, float damping);
    void Shake(const CameraShakeConfigSO* config);
    void Shake(ShakeChannel channel, float intensity, float duration) override;
    void StopAllShakes();
    void StopShake(ShakeChannel channel);

    // ---- sway: added to all other movement, until it is set back to 0 ----
    void SetSway(Vec2 offset, float roll);                // `offset` is in units, `roll` in degrees

    Event<GameObject*, GameObject*> OnFollowTargetChanged;   // the first one is always nullptr
    Event<ShakeChannel> OnShakeStarted, OnShakeEnded;

    void Awake() override;
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    void WakeUp() { SetEnabled(true); }                   // the camera goes idle when there is nothing to follow or to shake
    void RelayShakeStarted(ShakeChannel channel) { OnShakeStarted(channel); }
    void RelayShakeEnded(ShakeChannel channel) { OnShakeEnded(channel); }
    Routine ComeCloser(float units, float duration);

    Ref<Camera> gameplayCamera, uiCamera;
    Ref<CameraSettingsSO> cameraSettings;
    Ref<CameraFollow> cameraFollowComponent;
    Ref<CameraShake> cameraShakeBehaviour;
    Ref<EditModeCameraSettingsSO> editZoom;

    CameraState _state = CameraState::Gameplay;
    Vec3 _lastFollowPos;
    Vec2 _sway;
    float _swayRoll = 0, _approach = 0;
    RoutineHandle _approaching;
    SegmentZoomController _segmentZoomController;
    EditModeCameraController _editZoom;
    bool _segmentZoomEnabled = true;
};
