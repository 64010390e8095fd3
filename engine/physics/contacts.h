// All enabled colliders and bodies, and the pairs that touch. Only this folder includes it.
#pragma once
#include "engine/physics/physics.h"
#include "engine/physics/shape.h"

class Contacts {
public:
    static void Join(Collider& collider);
    static void Leave(Collider& collider);                 // ends its contacts and notifies the remaining objects
    static void Join(Body& body);
    static void Leave(Body& body);

    static ColliderShape& Shape(const Collider& collider);   // the shape is brought up to date with the object's place
    // Shortens the distance to where a ray, or a disc, first meets the shape. `from` is relative to the shape's position.
    static bool Cast(const ColliderShape& shape, Vec2 from, Vec2 direction, float radius, float& distance, Vec2& normal);
    // Calls test(shape) for all that queries may find in the area, in the order in which they were enabled.
    template <class Test> static void Search(const Area& area, LayerMask mask, Triggers triggers, Test test);

    static void Move(float seconds);
    static void FindPairs(float seconds);
    static void Deliver();
    static void EndWaiting();                             // colliders created during the steps take part from the next step on
    static void GoBack();                                 // bodies drawn between steps return to their exact positions
    static void Draw(float rest);
    static void Shift(Body& body, double x, double y);    // moves the body's object in a way that doesn't count as a move by other code
    static uint32_t (&Untouchable())[32];                 // per layer: a mask of the layers that it never touches

private:
    struct Pair {
        ColliderShape *a, *b;
        bool solid, seen = true, told = false, ended = false;
        Vec2 point, normal;
        Vec2 relativeVelocity;                            // how fast b moves as seen from a
    };
    enum Moment { Enter, Stay, Exit };
    static const std::vector<std::pair<uint32_t, uint32_t>>& Neighbours();
    static void Touch(ColliderShape& mover, ColliderShape& other, float seconds);
    static bool PassedBefore(float distance, const ColliderShape& a, const ColliderShape& b, Vec2 way);
    static bool GoesThrough(const ColliderShape& surface, const ColliderShape& other);
    static void RememberPairs();
    static Pair* KnownPair(const ColliderShape& a, const ColliderShape& b, bool solid);
    static void MeetSolid(Pair& pair, Vec2 way);
    static void Tell(const Pair& pair, Moment moment);
    static void Tell(const Pair& pair, Moment moment, ColliderShape& to, ColliderShape& about);
    static void Stand(const Pair& pair);
    static double GroundMotion(const Body& body, double x);   // tells how far the ground under the body has risen since the last step, at `x` further on
    static void Fly(Body& body, float seconds, double (&step)[2]);

    static std::vector<ColliderShape*>& Shapes();
    static std::vector<Body*>& Bodies();
    static std::vector<Pair>& Pairs();
};

template <class Test> void Contacts::Search(const Area& area, LayerMask mask, Triggers triggers, Test test) {
    auto& shapes = Shapes();
    for (size_t i = 0; i < shapes.size(); i++) {
        ColliderShape* s = shapes[i];
        if (!s || !mask.Has(s->collider->gameObject->layer) || (s->collider->isTrigger && triggers == Triggers::Ignore)) continue;
        if (!Meet(Shape(*s->collider).area, area) || !s->collider->Alive()) continue;
        if (const Body* body = s->collider->AttachedBody(); body && !body->simulated) continue;
        test(*s);
    }
}
