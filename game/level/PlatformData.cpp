#include "game/level/PlatformData.h"
#include "game/level/LevelSegment.h"

Vec3 PlatformData::GetWorldPosition(const LevelSegment& segment) const {
    return segment.PlaceInWorld(localPosition, relativeToGround);
}

Quat PlatformData::GetWorldRotation(const LevelSegment& segment) const {
    return Quat::Angle(rotationOffset + (followSlope ? segment.SlopeAngle() : 0));
}

void PlatformData::Describe(Fields& f) { FIELDS(localPosition, relativeToGround, followSlope, rotationOffset); }
