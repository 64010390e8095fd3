// Turns a panel a little towards the finger.
#pragma once
#include "engine/scene/component.h"

class PanelTilt final : public Component {
public:
    float maxAngle = 12;                                  // degrees from one edge of the screen to the other
    float lerpSpeed = 8;                                  // per second
    bool autoFollowPointer = true;                        // false: its direction is set by SetTargetNormalized
    bool yawOnly = false;

    static Vec2 GetPointerNormalized();                   // {0, 0} is the lower left corner of the screen, {1, 1} the upper right
    void SetTargetNormalized(Vec2 point);

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    Quat _targetRot;
};
