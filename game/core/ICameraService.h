// What other folders can use of the run's camera.
#pragma once
#include "engine/base/event.h"

class Camera;
class GameObject;
enum class CameraState : int;
enum class ShakeChannel : int;

class ICameraService {
public:
    virtual ~ICameraService() = default;
    virtual void Shake(ShakeChannel channel, float intensity, float duration) = 0;
    virtual void SetFollowTarget(GameObject* target, bool snap) = 0;
    virtual void SetState(CameraState state) = 0;
    virtual Camera* GameplayCam() const = 0;
    virtual Camera* UICamera() const = 0;                 // may be nullptr
    Event<Camera*> OnGameplayCameraChanged;
    bool HasGameplayCam() const { return GameplayCam(); }
};
