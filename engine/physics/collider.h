// Shapes that queries find and that touch each other. They follow their object, and every field may be changed at run
// time: the next query or step sees it.
//
//     BoxCollider { size: [1 2], offset: [0 1], isTrigger }
#pragma once
#include "engine/scene/assets.h"
#include <vector>

class Body;
struct ColliderShape;

class PhysicsMaterial final : public Asset {
public:
    float friction = 0.4f;                                // share of the speed along a surface that a bounce removes
    float bounciness = 0;                                 // share of the speed into a surface that it gives back
    void Describe(Fields& f);
};

class Collider : public Component {
public:
    bool isTrigger = false;                               // reports what touches it, but nothing stands on it
    bool oneWay = false;                                  // solid only for what comes from above: one jumps up through it and lands on it
    Ref<PhysicsMaterial> sharedMaterial;

    Bounds WorldBounds() const;
    Vec2 ClosestPoint(Vec2 point) const;                  // the point itself when it lies inside
    Body* AttachedBody() const;                           // the nearest on this object or above it, or nullptr
    Vec2 WaySinceStep() const;                            // how far it has gone since the last physics step

    Collider();
    ~Collider() override;
    void Describe(Fields& f);

protected:
    virtual uint64_t Stamp() const = 0;                   // it changes whenever a field that defines the shape does
    virtual void Build(ColliderShape& shape) const = 0;
private:
    friend class Contacts;
    void OnEnlist() final;
    void OnDelist() final;
    ColliderShape* _shape;
};

class BoxCollider final : public Collider {
public:
    Vec2 size{1, 1}, offset;
    void Describe(Fields& f);
private:
    uint64_t Stamp() const override;
    void Build(ColliderShape& shape) const override;
};

class CircleCollider final : public Collider {
public:
    float radius = 0.5f;
    Vec2 offset;
    void Describe(Fields& f);
private:
    uint64_t Stamp() const override;
    void Build(ColliderShape& shape) const override;
};

ENUM(CapsuleDirection, Vertical, Horizontal)

class CapsuleCollider final : public Collider {           // a box with round ends in its direction
public:
    Vec2 size{1, 2}, offset;
    CapsuleDirection direction = CapsuleDirection::Vertical;
    void Describe(Fields& f);
private:
    uint64_t Stamp() const override;
    void Build(ColliderShape& shape) const override;
};

class EdgeCollider final : public Collider {              // a line without an inside, hit from both sides
public:
    std::vector<Vec2> points{{-0.5f, 0}, {0.5f, 0}};
    Vec2 offset;
    void Describe(Fields& f);
private:
    uint64_t Stamp() const override;
    void Build(ColliderShape& shape) const override;
};

class PolygonCollider final : public Collider {           // each path is solid inside; it may be concave and turn either way
public:
    std::vector<std::vector<Vec2>> paths;
    Vec2 offset;
    void Describe(Fields& f);
private:
    uint64_t Stamp() const override;
    void Build(ColliderShape& shape) const override;
};
