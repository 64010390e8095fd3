// On a level segment: brings the camera closer while the player is inside.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class LevelSegmentCameraZoom : public Component {
public:
    float zoomPercent = 20;                               // negative: farther away
    float transitionDuration = 0.5f;
    Curve transitionCurve = Curve::EaseInOut();
    float GetTargetZ(float baseZ) const { return (1 - zoomPercent / 100) * baseZ; }
    void Describe(Fields& f);
};
