#include "engine/physics/contacts.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/time.h"

namespace {
constexpr float TeleportDistance = 4;                     // a longer move in one step is a teleport: it touches nothing on the way
constexpr float TouchSlack = 0.0005f;                     // triggers that come this near touch
constexpr float SolidSlack = 0.02f;                       // solids already touch at this distance: feet stand on ground, not in it
constexpr float GroundSlope = 0.3f;                       // a surface whose normal has a larger y can be stood on
constexpr float SteepestRise = 3.2f;                      // of such a surface, per unit along it
constexpr float RestingSpeed = 1;                         // a slower body doesn't bounce
constexpr float TopSlope = 0.087f;                        // one-way colliders are solid where the normal is within 85 degrees of their up
constexpr float TopSlack = 0.001f;                        // a start this far below their top counts as on it
constexpr int MeetingSteps = 8;                           // bisections to find the moment of a collision

bool stepping = false;                                    // between the first physics step of a frame and the end of the last
float restOfStep = 0;
std::vector<Ref<Component>> listeners;                    // used as a stack: nested calls append their entries and remove them again

Vec2 Between(const double (&from)[2], const double (&to)[2]) { return {float(to[0] - from[0]), float(to[1] - from[1])}; }

bool Listens(const GameObject& o) {
    for (const Component* c : o.Components()) if (c->Type().Has(Hook::Trigger) || c->Type().Has(Hook::Collision)) return true;
    return false;
}
bool Listens(const ColliderShape& s) { return Listens(*s.collider->gameObject) || (s.body && Listens(*s.body->gameObject)); }

// A one-way collider is solid only on the side that its object's up axis points to.
bool IsSolidSide(const ColliderShape& s, Vec2 normal) {
    return !s.collider->oneWay || Dot(Normalized(Vec2{s.axes[2], s.axes[3]}), normal) >= TopSlope;
}

// The surface is the collider that is less free to move (static, kinematic, dynamic); if equal, the larger one.
bool IsSurface(const ColliderShape& a, const ColliderShape& than) {
    auto freedom = [](const ColliderShape& s) { return !s.body || s.body->type == BodyType::Static ? 0 : s.body->type == BodyType::Kinematic ? 1 : 2; };
    auto size = [](const ColliderShape& s) { return (s.areaHigh[0] - s.areaLow[0]) * (s.areaHigh[1] - s.areaLow[1]); };
    return freedom(a) != freedom(than) ? freedom(a) < freedom(than) : size(a) > size(than);
}
}

std::vector<ColliderShape*>& Contacts::Shapes() { static auto* all = new std::vector<ColliderShape*>; return *all; }
std::vector<Body*>& Contacts::Bodies() { static auto* all = new std::vector<Body*>; return *all; }
std::vector<Contacts::Pair>& Contacts::Pairs() { static auto* all = new std::vector<Pair>; return *all; }
uint32_t (&Contacts::Untouchable())[32] { static uint32_t layers[32] = {}; return layers; }

// ---- adding and removing ----

void Contacts::Join(Collider& collider) {
    ColliderShape& s = *collider._shape;
    s.index = int(Shapes().size());
    s.jumped = true;
    s.waits = stepping;
    Shapes().push_back(&s);
}

void Contacts::Leave(Collider& collider) {
    ColliderShape& s = *collider._shape;
    if (s.index < 0) return;
    Shapes()[size_t(s.index)] = nullptr;                  // removed from the list in the next step
    s.index = -1;
    uint32_t doom = std::exchange(HandleTable::openDoom, 0);   // objects destroyed together aren't notified about each other
    for (size_t i = 0; i < Pairs().size(); i++) {
        Pair& pair = Pairs()[i];
        if (pair.ended || (pair.a != &s && pair.b != &s)) continue;
        pair.ended = true;
        if (pair.told) Tell(pair, Exit);
    }
    HandleTable::openDoom = doom;
}

void Contacts::Join(Body& body) { Bodies().push_back(&body); }
void Contacts::Leave(Body& body) { *std::ranges::find(Bodies(), &body) = nullptr; }

ColliderShape& Contacts::Shape(const Collider& collider) {
    ColliderShape& s = *collider._shape;
    const GameObject& o = *collider.gameObject;
    uint64_t stamp = collider.Stamp();
    if (s.placeVersion == o.PlaceVersion() && s.stamp == stamp) return s;
    const Affine& world = o.World();
    s.placeVersion = o.PlaceVersion();
    float axes[4] = {world.m[0], world.m[1], world.m[3], world.m[4]};
    if (s.stamp != stamp || !std::equal(axes, axes + 4, s.axes)) {
        s.stamp = stamp;
        std::copy(axes, axes + 4, s.axes);
        s.parts.clear();
        collider.Build(s);
        s.Measure();
    }
    for (int k = 0; k < 2; k++) {
        s.at[k] = world.at[k];
        s.area.low[k] = s.at[k] + s.areaLow[k];
        s.area.high[k] = s.at[k] + s.areaHigh[k];
    }
    return s;
}

bool Contacts::Cast(const ColliderShape& s, Vec2 from, Vec2 direction, float radius, float& distance, Vec2& normal) {
    bool oneWay = s.collider->oneWay, hit = false;
    float early = oneWay ? TopSlack : 0, d = distance + early;
    for (const ConvexPart& part : s.parts) hit |= CastRay(part, from - direction * early, direction, radius, d, normal);
    if (!hit || (oneWay && d == 0) || !IsSolidSide(s, normal)) return false;
    distance = std::max(0.f, d - early);
    return true;
}

Vec2 Collider::WaySinceStep() const {
    const ColliderShape& s = Contacts::Shape(*this);
    if (s.index < 0 || s.jumped) return {};
    Vec2 way = Between(s.last, s.at);
    return Length(way) > TeleportDistance ? Vec2{} : way;
}

void Contacts::EndWaiting() { for (ColliderShape* s : Shapes()) if (s) s->waits = false; }

// ---- moving ----

void Contacts::Shift(Body& body, double x, double y) {
    if (x == 0 && y == 0) return;
    body.gameObject->Move(x, y);
    body._local = body.gameObject->LocalPosition();
}

void Contacts::GoBack() {
    for (Body* b : Bodies()) if (b && b->Alive()) b->Show(0, 0);
}

void Contacts::Draw(float rest) {
    for (Body* b : Bodies()) {
        if (!b || !b->Alive() || !b->interpolate) continue;
        double x = (rest - 1) * b->_step[0], y = (rest - 1) * b->_step[1], ground = GroundMotion(*b, x);
        b->Show(x, b->_ground && b->_stood ? ground : y + rest * ground);   // what has just landed is still drawn on its way down
    }
}

// The world scrolls in every frame and bodies move in steps, so that feet would tremble on a slope. Between steps a
// body therefore follows the ground on which it stands.
double Contacts::GroundMotion(const Body& body, double x) {
    if (!body._ground) return 0;
    Vec2 way = Between(body._groundAt, Shape(*body._ground).at), normal = body._groundNormal;
    return Length(way) > TeleportDistance ? 0 : way.y - (x - way.x) * normal.x / normal.y;
}

void Contacts::Stand(const Pair& pair) {
    const ColliderShape &ground = IsSurface(*pair.a, *pair.b) ? *pair.a : *pair.b, &other = &ground == pair.a ? *pair.b : *pair.a;
    if (!pair.solid || pair.normal.y < GroundSlope || !other.body || !other.body->interpolate) return;

    // It stands on what is below its middle. What it only brushes, at an edge, lets it fall.
    const Area& area = other.area;
    const double middle[2] = {(area.low[0] + area.high[0]) / 2, (area.low[1] + area.high[1]) / 2};
    const float halfWidth = float(area.high[0] - middle[0]), halfHeight = float(area.high[1] - middle[1]);
    float distance = halfHeight + SteepestRise * halfWidth;
    Vec2 normal;
    if (!Cast(ground, Between(ground.at, middle), {0, -1}, 0, distance, normal) || normal.y < GroundSlope) return;
    if (std::abs(distance - halfHeight) > halfWidth * std::abs(normal.x) / normal.y + 2 * SolidSlack) return;
    other.body->_ground = ground.collider;
    other.body->_groundNormal = normal;
    std::copy(ground.at, ground.at + 2, other.body->_groundAt);
}

void Contacts::Move(float seconds) {
    for (size_t i = 0; i < Bodies().size(); i++) {
        Body* b = Bodies()[i];
        if (!b || !b->Alive()) continue;
        double step[2] = {0, 0}, ground = GroundMotion(*b, 0);
        b->_stood = bool(b->_ground);
        b->_ground = nullptr;
        if (b->simulated && b->type != BodyType::Static) {
            if (b->_moveAsked) {
                const Affine& world = b->gameObject->World();
                step[0] = b->_target.x - world.at[0];
                step[1] = b->_target.y - world.at[1];
                b->velocity = b->_lastMove = Vec2{float(step[0]), float(step[1])} / seconds;
            } else {
                if (b->_movedAsAsked && b->velocity == b->_lastMove) b->velocity = {};   // it came from MovePosition, and ends with that move
                if (b->type == BodyType::Dynamic) Fly(*b, seconds, step);
                else { step[0] = b->velocity.x * seconds; step[1] = b->velocity.y * seconds; }
            }
            b->_movedAsAsked = std::exchange(b->_moveAsked, false);
            if (b->angularVelocity != 0 && !b->freezeRotation)
                b->gameObject->SetRotation(Quat::Angle(b->angularVelocity * seconds) * b->gameObject->Rotation());
            Shift(*b, step[0], step[1]);
        }
        b->_step[0] = step[0];
        b->_step[1] = step[1] - ground;                   // from where it was drawn
    }
    std::erase(Bodies(), nullptr);
}

void Contacts::Fly(Body& body, float seconds, double (&step)[2]) {
    body.velocity += Physics::gravity * body.gravityScale * seconds;
    body.velocity *= 1 / (1 + body.drag * seconds);
    body.angularVelocity *= 1 / (1 + body.angularDrag * seconds);
    Vec2 way = body.velocity * seconds;
    step[0] = way.x;
    step[1] = way.y;
    const Collider* own = body.continuous ? body.GetComponentInChildren<Collider>() : nullptr;
    if (!own || own->isTrigger) return;

    // Sweeps a disc instead of the real shape; only static colliders stop it.
    const ColliderShape& s = Shape(*own);
    float width = s.areaHigh[0] - s.areaLow[0], height = s.areaHigh[1] - s.areaLow[1], radius = std::min(width, height) / 2;
    double center[2] = {(s.area.low[0] + s.area.high[0]) / 2, (s.area.low[1] + s.area.high[1]) / 2};
    float length = Length(way), distance = length + SolidSlack;
    if (length == 0) return;
    Area area;
    for (int k = 0; k < 2; k++) {
        area.low[k] = center[k] - radius - distance;
        area.high[k] = center[k] + radius + distance;
    }
    const ColliderShape* hit = nullptr;
    Vec2 normal;
    Search(area, LayerMask(~Untouchable()[own->gameObject->layer & 31]), Triggers::Ignore, [&](const ColliderShape& other) {
        if (const Body* b = other.collider->AttachedBody(); b && b->type != BodyType::Static) return;
        Vec2 from = Between(other.at, center), n;
        for (const ConvexPart& part : other.parts) {
            float d = distance;
            if (CastRay(part, from, way / length, radius, d, n) && d > 0 && IsSolidSide(other, n)) { hit = &other; distance = d; normal = n; }
        }
    });
    if (!hit) return;
    float free = std::max(0.f, distance - SolidSlack) / length;
    step[0] *= std::min(free, 1.f);
    step[1] *= std::min(free, 1.f);
    const PhysicsMaterial *mine = own->sharedMaterial.get(), *theirs = hit->collider->sharedMaterial.get();
    static const PhysicsMaterial* plain = new PhysicsMaterial;
    if (!mine) mine = plain;
    if (!theirs) theirs = plain;
    float into = Dot(body.velocity, normal), bounce = into < -RestingSpeed ? std::max(mine->bounciness, theirs->bounciness) : 0;
    Vec2 along = body.velocity - normal * into;
    body.velocity = along * (1 - std::sqrt(mine->friction * theirs->friction)) - normal * (into * bounce);
}

// ---- touching ----

void Contacts::FindPairs(float seconds) {
    auto& shapes = Shapes();
    std::erase(shapes, nullptr);
    std::erase_if(Pairs(), [](const Pair& p) { return p.ended; });
    for (size_t i = 0; i < shapes.size(); i++) {
        ColliderShape& s = Shape(*shapes[i]->collider);
        s.index = int(i);
        s.body = s.collider->AttachedBody();
        s.moves = s.body && s.body->type != BodyType::Static;
        bool jumped = s.jumped || (s.body && s.body->_jumped);
        s.way = jumped ? Vec2{} : Between(s.last, s.at);
        if (Length(s.way) > TeleportDistance) s.way = {};
        s.jumped = false;
        s.before = std::exchange(s.box, s.Box());
        s.reshaped = !jumped && !(s.before.corners[0] == s.box.corners[0] && s.before.corners[2] == s.box.corners[2]);
        float way[2] = {s.way.x, s.way.y};
        for (int k = 0; k < 2; k++) {
            s.last[k] = s.at[k];
            s.swept.low[k] = s.area.low[k] - std::max(way[k], 0.f) - SolidSlack;
            s.swept.high[k] = s.area.high[k] - std::min(way[k], 0.f) + SolidSlack;
        }
    }
    for (Body* b : Bodies()) if (b) b->_jumped = false;
    RememberPairs();
    for (auto [finder, other] : Neighbours()) Touch(*shapes[finder], *shapes[other], seconds);
}

// Pairs that may have touched since the last step and of which at least one moves: each once, in the order in which they
// were enabled. Sorting along the longer axis avoids comparing each with each.
const std::vector<std::pair<uint32_t, uint32_t>>& Contacts::Neighbours() {
    struct Stretch { Area swept; ColliderShape* shape; };
    static std::vector<Stretch> stretches;
    static std::vector<std::pair<uint32_t, uint32_t>> found;
    stretches.clear();
    found.clear();

    Area busy{{Infinity, Infinity}, {-Infinity, -Infinity}};   // where anything moves: most of a level lies outside
    for (ColliderShape* s : Shapes()) {
        if (!s->moves) continue;
        for (int k = 0; k < 2; k++) {
            busy.low[k] = std::min(busy.low[k], s->swept.low[k]);
            busy.high[k] = std::max(busy.high[k], s->swept.high[k]);
        }
    }
    for (ColliderShape* s : Shapes())
        if (Meet(s->swept, busy)) stretches.push_back({s->swept, s});
    const int along = busy.high[1] - busy.low[1] > busy.high[0] - busy.low[0];
    std::ranges::sort(stretches, {}, [&](const Stretch& s) { return s.swept.low[along]; });

    for (auto a = stretches.begin(); a != stretches.end(); a++)
        for (auto b = a + 1; b != stretches.end() && b->swept.low[along] <= a->swept.high[along]; b++) {
            if (!Meet(a->swept, b->swept)) continue;
            ColliderShape *mover = a->shape, *other = b->shape;
            if (mover->moves && other->moves ? other->index < mover->index : !mover->moves) std::swap(mover, other);
            if (mover->moves) found.emplace_back(mover->index, other->index);
        }
    std::ranges::sort(found);
    return found;
}

void Contacts::Touch(ColliderShape& a, ColliderShape& b, float seconds) {
    auto takesPart = [](const ColliderShape& s) { return !s.waits && (!s.body || s.body->simulated) && s.collider->Alive(); };
    if (a.body == b.body || !takesPart(a) || !takesPart(b)) return;
    if (Untouchable()[a.collider->gameObject->layer & 31] >> (b.collider->gameObject->layer & 31) & 1) return;
    if (!a.body->interpolate && !Listens(a) && !Listens(b)) return;   // interpolated bodies need their ground even without hooks

    bool solid = !a.collider->isTrigger && !b.collider->isTrigger;
    Pair* known = KnownPair(a, b, solid);
    Vec2 way = b.way - a.way, newWay = known ? Vec2{} : way;
    // A touch may open a little without ending, or it would end and begin again all the time.
    float slack = !solid ? TouchSlack : known ? 2 * SolidSlack : SolidSlack;
    if (!PassWithin(slack, a, b, newWay)) return;
    if ((a.reshaped || b.reshaped) && !PassWithin(slack, a, b, {}) && !PassedBefore(slack, a, b, newWay)) return;
    if (solid && !known && (GoesThrough(a, b) || GoesThrough(b, a))) return;
    Pair& pair = known ? *known : Pairs().emplace_back(Pair{&a, &b, solid});
    pair.seen = true;
    pair.relativeVelocity = (pair.a == &a ? way : -way) / seconds;
    if (!solid) return;
    MeetSolid(pair, newWay);
    Stand(pair);
}

// Whether the two also came that close with the shapes of the last step: who stands up behind a barrier didn't run into it.
bool Contacts::PassedBefore(float distance, const ColliderShape& a, const ColliderShape& b, Vec2 way) {
    auto parts = [](const ColliderShape& s) { return s.reshaped ? std::span(&s.before, 1) : std::span(s.parts); };
    for (const ConvexPart& p : parts(a)) for (const ConvexPart& q : parts(b)) if (PassWithin(distance, p, q, Between(a.at, b.at), way)) return true;
    return false;
}

// Whether the other one passes through a one-way collider instead of landing on it: it comes from below, from the side,
// or from inside.
bool Contacts::GoesThrough(const ColliderShape& surface, const ColliderShape& other) {
    if (!surface.collider->oneWay) return false;
    Vec2 way = other.way - surface.way;
    Gap before = GapBetween(surface, other, Between(surface.at, other.at) - way);
    return before.distance < -SolidSlack || !IsSolidSide(surface, before.normal) || Dot(way, before.normal) > TopSlack;
}

// ---- which pairs touched in the last step ----

namespace {
struct KnownPlace {
    uint64_t pair;
    size_t place;                                         // index in Pairs()
};
std::vector<KnownPlace> knownPlaces;                      // sorted by `pair`

uint64_t PairKey(const ColliderShape& a, const ColliderShape& b, bool solid) {
    auto [low, high] = std::minmax(a.index, b.index);
    return uint64_t(low) << 32 | uint64_t(high) << 1 | uint64_t(solid);
}
}

void Contacts::RememberPairs() {
    knownPlaces.clear();
    for (Pair& pair : Pairs()) {
        pair.seen = false;
        knownPlaces.push_back({PairKey(*pair.a, *pair.b, pair.solid), knownPlaces.size()});
    }
    std::ranges::sort(knownPlaces, {}, &KnownPlace::pair);
}

Contacts::Pair* Contacts::KnownPair(const ColliderShape& a, const ColliderShape& b, bool solid) {
    uint64_t key = PairKey(a, b, solid);
    auto found = std::ranges::lower_bound(knownPlaces, key, {}, &KnownPlace::pair);
    return found != knownPlaces.end() && found->pair == key ? &Pairs()[found->place] : nullptr;
}

// Finds the point and normal of a collision: of a new one, at the last moment at which the two were still apart.
void Contacts::MeetSolid(Pair& pair, Vec2 way) {
    const ColliderShape &a = *pair.a, &b = *pair.b;
    Vec2 offset = Between(a.at, b.at);
    auto nearest = [&](float back) { return GapBetween(a, b, offset - way * back); };
    float apart = 0;                                      // how far back on the way: 1 is the last step
    Gap touch = nearest(0);
    if (touch.distance < 0 && !(way == Vec2{}) && nearest(1).distance >= 0) {
        float met = 0;
        apart = 1;
        for (int i = 0; i < MeetingSteps; i++) {
            float middle = (apart + met) / 2;
            (nearest(middle).distance < 0 ? met : apart) = middle;
        }
        touch = nearest(apart);
    }
    bool onA = IsSurface(a, b);
    Vec2 p = onA ? touch.point : touch.point - (offset - way * apart);
    const ColliderShape& surface = onA ? a : b;
    pair.point = {float(surface.at[0] + p.x), float(surface.at[1] + p.y)};
    pair.normal = onA ? touch.normal : -touch.normal;
}

// ---- notifying ----

void Contacts::Deliver() {
    for (size_t i = 0; i < Pairs().size(); i++) {         // hooks may end pairs, but only the next step adds any
        Pair& pair = Pairs()[i];
        if (pair.ended) continue;
        if (!pair.seen) {
            if (!pair.a->collider->Alive() || !pair.b->collider->Alive()) continue;   // destroyed: Leave() ends the pair
            pair.ended = true;
            Tell(pair, Exit);
        } else Tell(pair, std::exchange(pair.told, true) ? Stay : Enter);
    }
}

void Contacts::Tell(const Pair& pair, Moment moment) {
    Tell(pair, moment, *pair.a, *pair.b);
    if (!pair.ended || moment == Exit) Tell(pair, moment, *pair.b, *pair.a);
}

void Contacts::Tell(const Pair& pair, Moment moment, ColliderShape& to, ColliderShape& about) {
    Body* body = to.collider->AttachedBody();
    size_t from = listeners.size();
    Hook hook = pair.solid ? Hook::Collision : Hook::Trigger;
    auto gather = [&](const GameObject* o) {
        if (o->ActiveInHierarchy()) for (Component* c : o->Components()) if (c->Type().Has(hook)) listeners.push_back(c);
    };
    gather(to.collider->gameObject);
    if (body && body->gameObject != to.collider->gameObject) gather(body->gameObject);

    Body* otherBody = about.collider->AttachedBody();
    Collision collision{*about.collider, *to.collider, otherBody, otherBody ? otherBody->gameObject : about.collider->gameObject,
        pair.point, pair.normal, &to == pair.a ? pair.relativeVelocity : -pair.relativeVelocity};
    size_t end = listeners.size();
    for (size_t i = from; i < end; i++) {
        Component* c = listeners[i].get();
        if (!c || (pair.ended && moment != Exit)) continue;
        Guard(c->Type().name.c_str(), [&] {
            switch (moment) {
                case Enter: pair.solid ? c->OnCollisionEnter(collision) : c->OnTriggerEnter(*about.collider); break;
                case Stay: pair.solid ? c->OnCollisionStay(collision) : c->OnTriggerStay(*about.collider); break;
                case Exit: pair.solid ? c->OnCollisionExit(collision) : c->OnTriggerExit(*about.collider); break;
            }
        });
    }
    listeners.resize(from);
}

// ---- the steps of a frame ----

void Physics::BeginSteps() {
    stepping = true;
    Contacts::GoBack();
}
void Physics::Step() {
    float seconds = Time::fixedDeltaTime;
    Contacts::Move(seconds);
    Contacts::FindPairs(seconds);
    Contacts::Deliver();
}
void Physics::EndSteps(float rest) {
    if (stepping) Contacts::EndWaiting();
    stepping = false;
    restOfStep = rest;
    PlaceBodies();
}
void Physics::PlaceBodies() { Contacts::Draw(restOfStep); }

void Physics::LetTouch(std::string_view layer, std::string_view other, bool touch) {
    int a = LayerIndex(layer), b = LayerIndex(other);
    if (a < 0 || b < 0) return LogError("LetTouch: there is no layer '" + std::string(a < 0 ? layer : other) + "'");
    auto& layers = Contacts::Untouchable();
    for (auto [from, to] : {std::pair(a, b), std::pair(b, a)}) layers[from] = touch ? layers[from] & ~(1u << to) : layers[from] | 1u << to;
}
