// Physics queries and contacts. Queries always see the current places, without destroyed, disabled or inactive
// colliders. There is no solver: nothing is ever pushed out of anything. Rays and solid contacts pass through a one-way
// collider unless they meet it from above; overlaps find it from everywhere.
//
//     if (auto hit = Raycast(feet, {0, -1}, 1.5f, LayerMask{"Ground", "Platform"})) Stand(hit->point, hit->normal);
#pragma once
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include <optional>
#include <span>

struct RayHit {
    Vec2 point, normal;                                   // a ray that starts inside a collider hits at its start, with a normal against its direction
    float distance = 0;
    Ref<Collider> collider;
};

enum class Triggers { Ignore, Include };

// These fill `hits` nearest first and return how many there are; what doesn't fit is dropped.
int Raycast(Vec2 from, Vec2 direction, float distance, LayerMask mask, std::span<RayHit> hits, Triggers triggers = Triggers::Ignore);
int CircleCast(Vec2 from, float radius, Vec2 direction, float distance, LayerMask mask, std::span<RayHit> hits, Triggers triggers = Triggers::Ignore);
std::optional<RayHit> Raycast(Vec2 from, Vec2 direction, float distance, LayerMask mask, Triggers triggers = Triggers::Ignore);

// These fill `found` in the order in which the colliders were enabled. Without a span they only count.
using Found = std::span<Ref<Collider>>;
int OverlapCircle(Vec2 center, float radius, LayerMask mask, Found found, Triggers triggers = Triggers::Ignore);
int OverlapCircle(Vec2 center, float radius, LayerMask mask, Triggers triggers = Triggers::Ignore);
int OverlapBox(Vec2 center, Vec2 size, LayerMask mask, Found found, Triggers triggers = Triggers::Ignore);
int Overlap(const Collider& collider, LayerMask mask, Found found, Triggers triggers = Triggers::Ignore);   // never finds `collider` itself, which may be disabled

// A contact of two solid colliders, as passed to the hooks of one of them. Trigger hooks only get the other collider.
struct Collision {
    Collider& collider;                                   // the other collider
    Collider& own;
    Body* body;                                           // the other collider's body, or nullptr
    GameObject* gameObject;                               // the object of that body; without one, of the other collider
    Vec2 point;
    Vec2 normal;                                          // the normal of the surface that was met, the same for both: up for a landing
    Vec2 relativeVelocity;                                // the velocity of the other one as seen from this one, scrolling included
};

// Contacts arise in physics steps, between all colliders of which at least one has a body that isn't static. A touch between
// two steps counts as well, however thin the trigger and fast the body.
struct Physics {
    static inline Vec2 gravity{0, -9.81f};
    static void LetTouch(std::string_view layer, std::string_view other, bool touch);   // by default, all layers touch each other

    // ---- the steps of a frame ----
    static void BeginSteps();                             // objects drawn between steps return to their exact positions
    static void Step();                                   // moves the bodies, then delivers contacts
    static void EndSteps(float rest);                     // rest: how much of the next step has passed, 0 to 1
    static void PlaceBodies();                            // draws bodies between their last two steps, on ground that has moved since
};
