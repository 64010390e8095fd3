// Lets an object move in the physics steps, and makes its colliders report what they touch.
#pragma once
#include "engine/scene/component.h"

ENUM(BodyType, Kinematic, Dynamic, Static)

class Collider;

class Body final : public Component {
public:
    BodyType type = BodyType::Kinematic;                  // Kinematic: moves only by velocity and MovePosition. Dynamic: flies, falls and bounces
    bool simulated = true;                                // false: neither moves nor has colliders
    Vec2 velocity;                                        // units per second; after a MovePosition, the velocity of that move
    float angularVelocity = 0;                            // degrees per second
    float gravityScale = 1, drag = 0, angularDrag = 0.05f, mass = 1;   // dynamic bodies only
    bool freezeRotation = false;
    bool continuous = false;                              // a dynamic body that bounces off solids instead of falling through
    bool interpolate = false;                             // the object is drawn between its last two steps; Position() stays exact

    Vec2 Position() const;                                // the exact position, not the interpolated one that is drawn
    float Rotation() const;                               // degrees
    void MovePosition(Vec2 target);                       // carried out in this or the next step, touching all on the way
    void SetPosition(Vec2 place);                         // at once, touching nothing on the way

    void AddImpulse(Vec2 impulse);                        // dynamic bodies only
    void AddAngularImpulse(float impulse);

    void Describe(Fields& f);

private:
    friend class Contacts;
    void OnEnlist() override;
    void OnDelist() override;
    void Show(double x, double y);                        // draws the object that far from its exact position
    bool MovedByOthers() const;

    bool _moveAsked = false, _movedAsAsked = false, _jumped = true;
    Vec2 _target, _lastMove;
    double _shown[2] = {0, 0}, _step[2] = {0, 0};         // _shown: from the exact to the drawn position. _step: the motion of the last step
    Ref<Collider> _ground;                                // what it stood on in the last step
    double _groundAt[2] = {0, 0};                         // where `_ground` was in the last step
    Vec2 _groundNormal;
    bool _stood = false;                                  // it stood in the step before as well
    Vec3 _local;                                          // the local position that the body wrote last, to notice moves by other code
};
