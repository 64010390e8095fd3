#include "game/pickups/CoinBurstPhysics.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"

static constexpr float ShortestFlight = 0.01f;            // seconds

COMPONENT(CoinBurstPhysics)

static auto SettingsOf(Body& b) { return std::tie(b.type, b.simulated, b.gravityScale, b.drag, b.angularDrag, b.continuous, b.interpolate); }

void CoinBurstPhysics::Activate(Body* body, Vec2 impulse, float torque, float duration, float gravityScale, float linearDrag, float angularDrag) {
    if (!body) return;
    Revert();
    IRun* run = IRun::Current();
    if (run && run->GetPlayer() && run->GetPlayer()->IsMagnetEnabled()) return;

    _flying = body;
    _before = SettingsOf(*body);
    SettingsOf(*body) = std::tuple(BodyType::Dynamic, true, gravityScale, linearDrag, angularDrag, true, true);
    body->velocity = {};
    body->angularVelocity = 0;
    body->AddImpulse(impulse);
    body->AddAngularImpulse(torque);
    _end = StartRoutine(RevertAfter(std::max(duration, ShortestFlight)));
}

Routine CoinBurstPhysics::RevertAfter(float seconds) {
    co_await Seconds{seconds};
    Revert();
}

void CoinBurstPhysics::Revert() {
    StopRoutine(_end);
    if (!_flying) return;
    _flying->velocity = {};
    _flying->angularVelocity = 0;
    SettingsOf(*_flying) = _before;
    _flying = nullptr;
}
