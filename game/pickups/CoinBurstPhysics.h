// Throws an item that has a body: it flies, falls and bounces for a while, then the settings of its body are restored.
#pragma once
#include "engine/physics/body.h"
#include <tuple>

class CoinBurstPhysics final : public Component {
public:
    // Flies for `duration` seconds. While the player's magnet is on, it only ends an earlier flight.
    void Activate(Body* body, Vec2 impulse, float torque, float duration, float gravityScale, float linearDrag, float angularDrag);
    void Revert();

    void OnDisable() override { Revert(); }
private:
    Routine RevertAfter(float seconds);
    Ref<Body> _flying;
    std::tuple<BodyType, bool, float, float, float, bool, bool> _before;
    RoutineHandle _end;
};
