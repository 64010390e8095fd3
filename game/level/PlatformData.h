// A place in a segment where a platform stands.
#pragma once
#include "engine/base/describe.h"

class GameObject;
class LevelSegment;

struct PlatformData {
    Vec2 localPosition;
    bool relativeToGround = true;                         // localPosition.y counts from the ground line
    bool followSlope = true;                              // leans with the ground line
    float rotationOffset = 0;
    Ref<GameObject> instance;                             // at run time

    Vec3 GetWorldPosition(const LevelSegment& segment) const;
    Quat GetWorldRotation(const LevelSegment& segment) const;
    void Describe(Fields& f);
};
