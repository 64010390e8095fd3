// Turns the point that shots leave from to the player, and a bone of the figure with it.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class Bone;
class SkeletonRenderer;

class ShootPointPlayerAim final : public Component {
public:
    Ref<GameObject> positionSource;                       // object whose position it follows; none: it stays where it is
    bool overrideSpineBoneRotation = false;
    Ref<SkeletonRenderer> skeletonAnimation;              // none: the first one on this object or above it
    std::string spineAimBoneName;
    float spineAimAngleOffsetDeg = 0;                     // angle between the bone and its picture
    float minAngleDeg = -180, maxAngleDeg = 180;          // measured from the right
    bool smooth = true;
    float turnSpeedDegPerSec = 720;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { _heard.Clear(); }
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    void FindBone();
    void AimBone();
    float Turned(float from, float to) const;             // the angle after this frame's part of the turn
    Subscriptions _heard;                                 // the skeleton's events
    Ref<Bone> _spineAimBone;
    float _boneAngle = 0;
};
