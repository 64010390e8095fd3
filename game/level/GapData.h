// A hole in a segment's ground. Its edges may be given in either order.
#pragma once
#include "engine/base/describe.h"

class LevelSegment;

struct GapData {
    float startX = 0, endX = 2;                           // in the segment
    bool useCustomY = false;                              // the ground meets the hole at startY and endY instead of on its line
    float startY = 0, endY = 0;

    float Left() const { return std::min(startX, endX); }
    float Right() const { return std::max(startX, endX); }
    float Width() const { return Right() - Left(); }
    float CenterX() const { return (startX + endX) / 2; }
    bool IsValid() const { return Width() > 0.01f; }
    bool ContainsX(float x) const { return Left() <= x && x <= Right(); }
    bool Overlaps(const GapData& other) const { return Right() > other.Left() && Left() < other.Right(); }
    float GetStartY(const LevelSegment& segment) const;
    float GetEndY(const LevelSegment& segment) const;
    float GetYAtX(float x, const LevelSegment& segment) const;
    Vec3 GetWorldCenter(const LevelSegment& segment) const;
    void CopyYFromSegment(const LevelSegment& segment);
    void Describe(Fields& f);
};
