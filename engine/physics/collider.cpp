#include "engine/physics/contacts.h"
#include <cstring>

void PhysicsMaterial::Describe(Fields& f) { FIELDS(friction, bounciness); f["friction"].Range(0, 1); f["bounciness"].Range(0, 1); }
ASSET(PhysicsMaterial)

static constexpr size_t UsualParts = 4;                   // reserved in advance, so that a run allocates nothing

Collider::Collider() : _shape(new ColliderShape) {
    _shape->collider = this;
    _shape->parts.reserve(UsualParts);
}
Collider::~Collider() { delete _shape; }
void Collider::OnEnlist() { Contacts::Join(*this); }
void Collider::OnDelist() { Contacts::Leave(*this); }
void Collider::Describe(Fields& f) { FIELDS(isTrigger, oneWay, sharedMaterial); }

Bounds Collider::WorldBounds() const {
    const ColliderShape& s = Contacts::Shape(*this);
    float z = gameObject->Position().z;
    return {{float(s.area.low[0]), float(s.area.low[1]), z}, {float(s.area.high[0]), float(s.area.high[1]), z}};
}

Vec2 Collider::ClosestPoint(Vec2 point) const {
    const ColliderShape& s = Contacts::Shape(*this);
    Vec2 p = s.Around(point), best = p, nearest;
    float least = Infinity;
    for (const ConvexPart& part : s.parts) if (float d = DistanceTo(part, p, nearest); d < least) { least = d; best = nearest; }
    return least == 0 ? point : Vec2{float(s.at[0] + best.x), float(s.at[1] + best.y)};
}

Body* Collider::AttachedBody() const {
    static const ComponentType& bodies = ComponentTypeOf<Body>();
    for (const GameObject* o = gameObject; o; o = o->Parent())
        for (Component* c : o->Components()) if (&c->Type() == &bodies) return static_cast<Body*>(c);
    return nullptr;
}

// ---- the shapes ----

namespace {
// Hashes plain numbers.
template <class... Numbers> uint64_t MixBits(uint64_t stamp, Numbers... numbers) {
    auto mix = [&](auto number) {
        uint32_t bits;
        static_assert(sizeof number == sizeof bits);
        std::memcpy(&bits, &number, sizeof bits);
        stamp = (stamp ^ bits) * 0x9E3779B97F4A7C15u;
        stamp ^= stamp >> 29;
    };
    (mix(numbers), ...);
    return stamp;
}
uint64_t MixPoints(uint64_t stamp, const std::vector<Vec2>& points) {
    for (Vec2 p : points) stamp = MixBits(stamp, p.x, p.y);
    return MixBits(stamp, int(points.size()));
}
}

void BoxCollider::Describe(Fields& f) { Collider::Describe(f); FIELDS(size, offset); }
uint64_t BoxCollider::Stamp() const { return MixBits(1, size.x, size.y, offset.x, offset.y); }
void BoxCollider::Build(ColliderShape& s) const {
    Vec2 x{size.x / 2, 0}, y{0, size.y / 2};
    s.Add({s.Place(offset - x - y), s.Place(offset + x - y), s.Place(offset + x + y), s.Place(offset - x + y)}, 0);
}
COMPONENT(BoxCollider)

void CircleCollider::Describe(Fields& f) { Collider::Describe(f); FIELDS(radius, offset); }
uint64_t CircleCollider::Stamp() const { return MixBits(2, radius, offset.x, offset.y); }
void CircleCollider::Build(ColliderShape& s) const { s.Add({s.Place(offset)}, std::abs(radius) * std::max(s.ScaleX(), s.ScaleY())); }
COMPONENT(CircleCollider)

void CapsuleCollider::Describe(Fields& f) { Collider::Describe(f); FIELDS(size, offset, direction); }
uint64_t CapsuleCollider::Stamp() const { return MixBits(3, size.x, size.y, offset.x, offset.y, int(direction)); }
void CapsuleCollider::Build(ColliderShape& s) const {
    bool upright = direction == CapsuleDirection::Vertical;
    float width = std::abs(size.x) * s.ScaleX(), height = std::abs(size.y) * s.ScaleY();
    float radius = (upright ? width : height) / 2, half = std::max(0.f, (upright ? height : width) / 2 - radius);
    Vec2 center = s.Place(offset), along = Normalized(s.Place(upright ? Vec2{0, 1} : Vec2{1, 0})) * half;
    if (half > 0) s.Add({center - along, center + along}, radius); else s.Add({center}, radius);
}
COMPONENT(CapsuleCollider)

void EdgeCollider::Describe(Fields& f) { Collider::Describe(f); FIELDS(points, offset); }
uint64_t EdgeCollider::Stamp() const { return MixPoints(MixBits(4, offset.x, offset.y), points); }
void EdgeCollider::Build(ColliderShape& s) const {
    for (size_t i = 1; i < points.size(); i++) s.Add({s.Place(offset + points[i - 1]), s.Place(offset + points[i])}, 0);
}
COMPONENT(EdgeCollider)

void PolygonCollider::Describe(Fields& f) { Collider::Describe(f); FIELDS(paths, offset); }
uint64_t PolygonCollider::Stamp() const {
    uint64_t stamp = MixBits(5, offset.x, offset.y);
    for (auto& path : paths) stamp = MixPoints(stamp, path);
    return stamp;
}
void PolygonCollider::Build(ColliderShape& s) const { for (auto& path : paths) s.AddPolygon(path, offset); }
COMPONENT(PolygonCollider)
