#include "engine/physics/shape.h"
#include <box2d/b2_distance.h>

namespace {
constexpr float SeamSlack = 0.0005f;                      // neighbouring pieces of ground overlap by this for rays: no ray slips through
constexpr float SmallestTurn = 1e-7f;                     // below this, three corners lie on one line

float Turn(Vec2 a, Vec2 b, Vec2 c) { return Cross(b - a, c - b); }
}

// ---- building ----

void ColliderShape::Add(std::initializer_list<Vec2> corners, float radius) {
    ConvexPart& part = parts.emplace_back();
    part.radius = radius;
    for (Vec2 c : corners) part.corners[part.count++] = c;
    float area = 0;
    for (int i = 2; i < part.count; i++) area += Turn(part.corners[0], part.corners[i - 1], part.corners[i]);
    if (area < 0) std::reverse(part.corners, part.corners + part.count);   // mirrored objects turn the other way
}

void ColliderShape::AddPolygon(const std::vector<Vec2>& path, Vec2 offset) {
    static std::vector<Vec2> rest;
    rest.clear();
    for (Vec2 p : path) if (Vec2 c = Place(p + offset); rest.empty() || Length(c - rest.back()) > 1e-5f) rest.push_back(c);
    while (rest.size() > 1 && Length(rest.front() - rest.back()) <= 1e-5f) rest.pop_back();
    float area = 0;
    for (size_t i = 0; i < rest.size(); i++) area += Cross(rest[i] - rest[0], rest[(i + 1) % rest.size()] - rest[0]);
    if (rest.size() < 3 || std::abs(area) < SmallestTurn) return;          // flat: nothing to stand on
    if (area < 0) std::reverse(rest.begin(), rest.end());

    auto corner = [](size_t i) { return rest[i % rest.size()]; };
    while (rest.size() >= 3) {
        bool convex = true;
        size_t n = rest.size();
        for (size_t i = 0; i < n; i++) convex &= Turn(corner(i), corner(i + 1), corner(i + 2)) >= -SmallestTurn;
        if (convex && n <= ConvexPart::MaxCorners) {
            ConvexPart& part = parts.emplace_back();
            for (Vec2 c : rest) part.corners[part.count++] = c;
            return;
        }
        size_t ear = n;                                   // a corner that can be cut off without touching the others
        for (size_t i = 0; i < n && ear == n; i++) {
            Vec2 a = corner(i), b = corner(i + 1), c = corner(i + 2);
            if (Turn(a, b, c) <= SmallestTurn) continue;
            bool empty = true;
            for (size_t k = i + 3; k < i + n; k++) {
                Vec2 p = corner(k);
                empty &= !(Cross(b - a, p - a) > 0 && Cross(c - b, p - b) > 0 && Cross(a - c, p - c) > 0);
            }
            if (empty) ear = i;
        }
        if (ear == n) return;                             // it crosses itself: only the parts cut off so far are solid
        Add({corner(ear), corner(ear + 1), corner(ear + 2)}, 0);
        rest.erase(rest.begin() + long((ear + 1) % n));
    }
}

void ColliderShape::Measure() {
    for (int k = 0; k < 2; k++) { areaLow[k] = Infinity; areaHigh[k] = -Infinity; }
    for (const ConvexPart& part : parts)
        for (int i = 0; i < part.count; i++) {
            float c[2] = {part.corners[i].x, part.corners[i].y};
            for (int k = 0; k < 2; k++) {
                areaLow[k] = std::min(areaLow[k], c[k] - part.radius);
                areaHigh[k] = std::max(areaHigh[k], c[k] + part.radius);
            }
        }
}

// ---- distances ----

// From the point to the nearest corner or edge, without the rounding; below 0 inside.
static float DistanceToCore(const ConvexPart& part, Vec2 p, Vec2& core) {
    bool inside = part.count > 2;
    float least = Infinity;
    for (int i = 0; i < part.count; i++) {
        Vec2 a = part.corners[i], edge = part.corners[(i + 1) % part.count] - a;
        if (Cross(edge, p - a) <= 0) inside = false;
        float length = Dot(edge, edge);
        Vec2 q = a + edge * (length > 0 ? Clamp01(Dot(p - a, edge) / length) : 0);
        if (float d = Length(p - q); d < least) { least = d; core = q; }
    }
    return inside ? -1 : least;
}

float DistanceTo(const ConvexPart& part, Vec2 p, Vec2& nearest) {
    Vec2 core;
    float d = DistanceToCore(part, p, core);
    nearest = d <= part.radius ? p : core + (p - core) * (part.radius / d);
    return std::max(0.f, d - part.radius);
}

bool CastRay(const ConvexPart& part, Vec2 from, Vec2 direction, float extraRadius, float& distance, Vec2& normal) {
    float radius = part.radius + extraRadius;
    Vec2 core;
    if (float d = DistanceToCore(part, from, core); d < 0 || d < radius) { distance = 0; normal = -direction; return true; }

    bool hit = false;
    for (int i = 0; i < part.count; i++) {
        Vec2 a = part.corners[i], edge = part.corners[(i + 1) % part.count] - a;
        if (float length = Length(edge); length > 0) {
            Vec2 along = edge / length, out{along.y, -along.x};
            float speed = Dot(direction, out), t = speed < 0 ? Dot(a + out * radius - from, out) / speed : -1;
            float place = Dot(from + direction * t - a, along);
            if (t >= 0 && t <= distance && place >= -SeamSlack && place <= length + SeamSlack) { hit = true; distance = t; normal = out; }
        }
        if (radius > 0) {                                 // the round corner
            Vec2 m = from - a;
            float b = Dot(m, direction), c = Dot(m, m) - radius * radius, d = b * b - c;
            if (float t = -b - std::sqrt(std::max(d, 0.f)); d >= 0 && t >= 0 && t <= distance) {
                hit = true; distance = t; normal = Normalized(m + direction * t);
            }
        }
    }
    return hit;
}

// The distance without the rounding. What b swept over is the hull of its corners before and after.
static b2DistanceOutput CoreDistance(const ConvexPart& a, const ConvexPart& b, Vec2 offset, Vec2 way) {
    b2Vec2 cornersA[ConvexPart::MaxCorners], cornersB[2 * ConvexPart::MaxCorners];
    int countB = 0;
    for (int i = 0; i < a.count; i++) cornersA[i].Set(a.corners[i].x, a.corners[i].y);
    for (int i = 0; i < b.count; i++) cornersB[countB++].Set(b.corners[i].x + offset.x, b.corners[i].y + offset.y);
    if (!(way == Vec2{}))
        for (int i = 0; i < b.count; i++, countB++) cornersB[countB].Set(cornersB[i].x - way.x, cornersB[i].y - way.y);

    b2DistanceInput input;
    input.proxyA.Set(cornersA, a.count, 0);
    input.proxyB.Set(cornersB, countB, 0);
    input.transformA.SetIdentity();
    input.transformB.SetIdentity();
    input.useRadii = false;
    b2SimplexCache cache;
    cache.count = 0;
    b2DistanceOutput out;
    b2Distance(&out, &cache, &input);
    return out;
}

bool PassWithin(float distance, const ConvexPart& a, const ConvexPart& b, Vec2 offset, Vec2 way) {
    return CoreDistance(a, b, offset, way).distance <= distance + a.radius + b.radius;
}

bool PassWithin(float distance, const ColliderShape& a, const ColliderShape& b, Vec2 way) {
    Vec2 offset{float(b.at[0] - a.at[0]), float(b.at[1] - a.at[1])};
    for (const ConvexPart& p : a.parts) for (const ConvexPart& q : b.parts) if (PassWithin(distance, p, q, offset, way)) return true;
    return false;
}

// The side of a that b, placed at the offset, penetrates least.
static Gap ShallowestSide(const ConvexPart& a, const ConvexPart& b, Vec2 offset) {
    Gap best{-Infinity};
    for (int i = 0; i < a.count && a.count > 1; i++) {
        Vec2 corner = a.corners[i], edge = a.corners[(i + 1) % a.count] - corner, out = Normalized(Vec2{edge.y, -edge.x}), deepest;
        float depth = Infinity;
        for (int k = 0; k < b.count; k++)
            if (float d = Dot(b.corners[k] + offset - corner, out); d < depth) { depth = d; deepest = b.corners[k] + offset; }
        if (depth > best.distance) best = {depth, deepest - out * depth, out};
    }
    return best;
}

Gap GapBetween(const ConvexPart& a, const ConvexPart& b, Vec2 offset) {
    b2DistanceOutput out = CoreDistance(a, b, offset, {});
    Vec2 onA{out.pointA.x, out.pointA.y}, onB{out.pointB.x, out.pointB.y}, normal = Normalized(onB - onA);
    float distance = out.distance;
    if (normal == Vec2{}) {                               // the cores touch or overlap
        Gap side = ShallowestSide(a, b, offset), other = ShallowestSide(b, a, -offset);
        if (other.distance > side.distance) side = {other.distance, other.point + offset + other.normal * other.distance, -other.normal};
        if (side.distance == -Infinity) side = {0, {}, {0, 1}};   // two discs with the same centre
        distance = side.distance;
        onA = side.point;
        normal = side.normal;
    }
    return {distance - a.radius - b.radius, onA + normal * a.radius, normal};
}

Gap GapBetween(const ColliderShape& a, const ColliderShape& b, Vec2 offset) {
    Gap best{Infinity};
    for (const ConvexPart& p : a.parts) for (const ConvexPart& q : b.parts)
        if (Gap g = GapBetween(p, q, offset); g.distance < best.distance) best = g;
    return best;
}
