// A heart that flies from a place in the world to the row of hearts, and is gone when it arrives.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class RectTransform;
class Sprite;

class HeartFlyToHUD final : public Component {
public:
    void Begin(Vec3 worldStart, RectTransform* hudTarget, Sprite* sprite);
    void Describe(Fields& f);
private:
    Routine Fly(Vec3 from, Vec3 to);                      // both are places on the canvas

    float duration = 0.7f;
    Curve moveCurve = Curve::EaseInOut();                 // the curve of place and size
    float startScale = 1.2f, endScale = 0.7f;
};
