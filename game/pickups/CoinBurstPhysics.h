// Throws an item that has a body of its own: for a while it flies, falls and bounces, and then its body is as it was.
#pragma once
#include "engine/physics/body.h"
#include <tuple>

class CoinBurstPhysics final : public Component {
public:
    // For so many seconds. Not while the player's magnet is on, which ends a flight instead.
    void Activate(Body* body, Vec2 impulse, float torque, float duration, float gravityScale, float linearDrag, float angularDrag);
    void Revert();

    void OnDisable() override { Revert(); }
private:
    Routine RevertAfter(float seconds);
    Ref<Body> _flying;
    std::tuple<BodyType, bool, float, float, float, bool, bool> _before;
    RoutineHandle _end;
};
