// Keeps a backdrop at the camera's height: exactly, or following it slowly and only in part.
#pragma once
#include "engine/scene/component.h"

struct BackgroundYFollowConfig {
    bool matchCameraY = true;
    float parallax = 0.3f, yOffset = 0;
    float lerpSpeed = 3;                                  // the inverse of the smooth time
    bool snapOnEnable = true;
    void Describe(Fields& f);
};

class BackgroundYFollow final : public Component {
public:
    bool matchCameraY = true;
    float parallax = 0.3f, yOffset = 0;                   // parallax: the part of the camera's height that applies if matchCameraY is off
    float smoothTime = 0.1f, smoothTimeDown = 0;          // seconds; smoothTimeDown 0: the same as smoothTime
    float deadzone = 0.005f;
    bool snapOnEnable = true;
    Ref<GameObject> target;                               // none: the run's camera

    void ApplyConfig(const BackgroundYFollowConfig& config);
    void SetTarget(GameObject* target, bool snap);
    void Snap();
    float ComputeGoal(float cameraY) const { return cameraY * (matchCameraY ? 1 : parallax) + yOffset; }

    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnValidate() override;
    void Describe(Fields& f);
private:
    bool FindTarget();
    void MoveTo(float y);
    float _currentY = 0, _velocity = 0, _lastCameraY = 0;
    bool _fresh = false;                                  // true in the frame in which it was enabled, as the camera may still move then
};
