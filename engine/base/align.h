// Alignment within a rectangle, and margins.
#pragma once
#include "engine/base/describe.h"

// Authored as top-left, top, top-right, left, center, right, bottom-left, bottom, bottom-right.
enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
constexpr Vec2 PointOf(Align a) { return {float(int(a) % 3) / 2, 1 - float(int(a) / 3) / 2}; }   // where it lies in a rectangle: 0 to 1, from the lower left corner
const Kind* KindOf(Is<Align>);

struct Edges {                                            // authored as [left top right bottom], or one number for all four
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Edges&) const = default;
};
const Kind* KindOf(Is<Edges>);
