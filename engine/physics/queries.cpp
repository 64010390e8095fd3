#include "engine/physics/contacts.h"

namespace {
// Keeps the nearest hits of a cast in the caller's span.
struct Nearest {
    std::span<RayHit> hits;
    int count = 0;
    void Add(const RayHit& hit) {
        int at = count;
        while (at > 0 && hit.distance < hits[size_t(at) - 1].distance) at--;
        if (at >= int(hits.size())) return;
        if (count < int(hits.size())) count++;
        for (int i = count - 1; i > at; i--) hits[size_t(i)] = hits[size_t(i) - 1];
        hits[size_t(at)] = hit;
    }
};

int Cast(Vec2 from, float radius, Vec2 direction, float distance, LayerMask mask, std::span<RayHit> hits, Triggers triggers) {
    direction = Normalized(direction);
    if (hits.empty() || !(distance >= 0) || direction == Vec2{}) return 0;
    distance = std::min(distance, 1e6f);                  // endless rays
    Vec2 to = from + direction * distance;
    Area area{{std::min(from.x, to.x) - radius, std::min(from.y, to.y) - radius}, {std::max(from.x, to.x) + radius, std::max(from.y, to.y) + radius}};
    Nearest nearest{hits};
    Contacts::Search(area, mask, triggers, [&](const ColliderShape& s) {
        Vec2 normal;
        float d = distance;
        if (Contacts::Cast(s, s.Around(from), direction, radius, d, normal))
            nearest.Add({from + direction * d - (d > 0 ? normal * radius : Vec2{}), normal, d, s.collider});
    });
    return nearest.count;
}

// The first ones fill the span; without a span all are counted.
template <class Test> int Gather(const Area& area, LayerMask mask, Triggers triggers, const Found* found, Test touches) {
    size_t count = 0;
    Contacts::Search(area, mask, triggers, [&](const ColliderShape& s) {
        if ((found && count == found->size()) || !touches(s)) return;
        if (found) (*found)[count] = s.collider;
        count++;
    });
    return int(count);
}

int InCircle(Vec2 center, float radius, LayerMask mask, const Found* found, Triggers triggers) {
    Area area{{center.x - radius, center.y - radius}, {center.x + radius, center.y + radius}};
    return Gather(area, mask, triggers, found, [&](const ColliderShape& s) {
        Vec2 p = s.Around(center), nearest;
        for (const ConvexPart& part : s.parts) if (DistanceTo(part, p, nearest) <= radius) return true;
        return false;
    });
}
}

int Raycast(Vec2 from, Vec2 direction, float distance, LayerMask mask, std::span<RayHit> hits, Triggers triggers) {
    return Cast(from, 0, direction, distance, mask, hits, triggers);
}
int CircleCast(Vec2 from, float radius, Vec2 direction, float distance, LayerMask mask, std::span<RayHit> hits, Triggers triggers) {
    return Cast(from, radius, direction, distance, mask, hits, triggers);
}
std::optional<RayHit> Raycast(Vec2 from, Vec2 direction, float distance, LayerMask mask, Triggers triggers) {
    RayHit hit;
    return Cast(from, 0, direction, distance, mask, {&hit, 1}, triggers) ? std::optional(hit) : std::nullopt;
}

int OverlapCircle(Vec2 center, float radius, LayerMask mask, Found found, Triggers triggers) { return InCircle(center, radius, mask, &found, triggers); }
int OverlapCircle(Vec2 center, float radius, LayerMask mask, Triggers triggers) { return InCircle(center, radius, mask, nullptr, triggers); }

static constexpr float Touching = 1e-5f;                  // shapes that overlap are sometimes found that far apart

int OverlapBox(Vec2 center, Vec2 size, LayerMask mask, Found found, Triggers triggers) {
    Vec2 h = size / 2;
    static ColliderShape box;
    box.parts.clear();
    box.Add({-h, {h.x, -h.y}, h, {-h.x, h.y}}, 0);
    box.at[0] = center.x;
    box.at[1] = center.y;
    Area area{{center.x - h.x, center.y - h.y}, {center.x + h.x, center.y + h.y}};
    return Gather(area, mask, triggers, &found, [&](const ColliderShape& s) { return PassWithin(Touching, box, s, {}); });
}

int Overlap(const Collider& collider, LayerMask mask, Found found, Triggers triggers) {
    const ColliderShape& own = Contacts::Shape(collider);
    return Gather(own.area, mask, triggers, &found, [&](const ColliderShape& s) { return &s != &own && PassWithin(Touching, own, s, {}); });
}
