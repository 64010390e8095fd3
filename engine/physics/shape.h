// The geometry under colliders: convex parts in single precision around a place in double precision, so that nothing
// loses accuracy far from the origin. Only this folder includes it.
#pragma once
#include "engine/scene/object.h"
#include <vector>

class Body;

struct ConvexPart {                                       // 1 corner: a disc; 2: a line or capsule; more: solid, counter-clockwise
    static constexpr int MaxCorners = 8;
    Vec2 corners[MaxCorners];
    int count = 0;
    float radius = 0;                                     // rounding around the corners
};

struct Area { double low[2], high[2]; };
inline bool Meet(const Area& a, const Area& b) {
    return a.low[0] <= b.high[0] && b.low[0] <= a.high[0] && a.low[1] <= b.high[1] && b.low[1] <= a.high[1];
}

struct ColliderShape {
    std::vector<ConvexPart> parts;                        // rotated and scaled like the object, relative to `at`
    double at[2] = {0, 0};
    Area area{{0, 0}, {0, 0}};
    float areaLow[2] = {0, 0}, areaHigh[2] = {0, 0};      // the lower left and upper right corners of the area, relative to `at`
    float axes[4] = {0, 0, 0, 0};                         // the object's x and y axes
    uint32_t placeVersion = 0;                            // the object's PlaceVersion when this was made
    uint64_t stamp = 0;                                   // the collider's Stamp when this was made

    // Used by Contacts.
    Collider* collider = nullptr;
    Body* body = nullptr;
    bool moves = false;                                   // its body isn't static
    int index = -1;                                       // in Contacts::Shapes(), or -1
    bool waits = false;                                   // created during this frame's physics steps: takes part after its start hooks
    bool jumped = true;                                   // newly placed: no motion since the last step
    ConvexPart box, before;                               // boxes around its form, in this step and in the last one
    bool reshaped = false;                                // these two differ
    double last[2] = {0, 0};                              // where `at` was in the last step
    Vec2 way;                                             // how far it moved since the last step
    Area swept{{0, 0}, {0, 0}};

    Vec2 Around(Vec2 world) const { return {float(world.x - at[0]), float(world.y - at[1])}; }   // relative to `at`

    // ---- for Collider::Build ----
    Vec2 Place(Vec2 local) const { return {axes[0] * local.x + axes[2] * local.y, axes[1] * local.x + axes[3] * local.y}; }
    float ScaleX() const { return Length(Vec2{axes[0], axes[1]}); }
    float ScaleY() const { return Length(Vec2{axes[2], axes[3]}); }
    void Add(std::initializer_list<Vec2> corners, float radius);
    void AddPolygon(const std::vector<Vec2>& path, Vec2 offset);   // the path may be any that doesn't cross itself
    void Measure();
    ConvexPart Box() const { return {{{areaLow[0], areaLow[1]}, {areaHigh[0], areaLow[1]}, {areaHigh[0], areaHigh[1]}, {areaLow[0], areaHigh[1]}}, 4}; }
};

float DistanceTo(const ConvexPart& part, Vec2 point, Vec2& nearest);     // 0 inside
bool CastRay(const ConvexPart& part, Vec2 from, Vec2 direction, float radius, float& distance, Vec2& normal);   // if it hits, shortens the distance

// The gap between two parts, b standing at `offset` from a; below 0 the depth to which they overlap.
struct Gap { float distance; Vec2 point, normal; };       // `point` lies on a's surface, and `normal` points from there towards b
Gap GapBetween(const ConvexPart& a, const ConvexPart& b, Vec2 offset);
Gap GapBetween(const ColliderShape& a, const ColliderShape& b, Vec2 offset);   // finds where the two shapes are nearest
// Tells whether the two come that close while b moves by `way`, ending at `offset`.
bool PassWithin(float distance, const ConvexPart& a, const ConvexPart& b, Vec2 offset, Vec2 way);
bool PassWithin(float distance, const ColliderShape& a, const ColliderShape& b, Vec2 way);   // any of their parts
