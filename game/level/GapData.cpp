#include "game/level/GapData.h"
#include "game/level/LevelSegment.h"

float GapData::GetStartY(const LevelSegment& segment) const { return useCustomY ? startY : segment.GetLocalYAtX(startX); }
float GapData::GetEndY(const LevelSegment& segment) const { return useCustomY ? endY : segment.GetLocalYAtX(endX); }

float GapData::GetYAtX(float x, const LevelSegment& segment) const {
    return Lerp(GetStartY(segment), GetEndY(segment), InverseLerp(startX, endX, x));
}

Vec3 GapData::GetWorldCenter(const LevelSegment& segment) const {
    return segment.gameObject->ToWorld({CenterX(), (GetStartY(segment) + GetEndY(segment)) / 2});
}

void GapData::CopyYFromSegment(const LevelSegment& segment) {
    startY = segment.GetLocalYAtX(startX);
    endY = segment.GetLocalYAtX(endX);
}

void GapData::Describe(Fields& f) { FIELDS(startX, endX, useCustomY, startY, endY); }
