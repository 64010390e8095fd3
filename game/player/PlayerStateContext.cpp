#include "game/player/PlayerStateContext.h"

const PlayerPhysicsConfigSO& PlayerStateContext::Config() const {
    static const auto* defaults = Assets::Create<PlayerPhysicsConfigSO>("default physics");
    return PhysicsConfig ? *PhysicsConfig : *defaults;
}

void PlayerStateContext::SetPendingPositionX(float x) {
    Vec2 base = NextPosition();
    if (base.x == x) return;
    PendingMovePos = {x, base.y};
    HasPendingMovePos = true;
}

void PlayerStateContext::SetPendingPositionY(float y) {
    Vec2 base = NextPosition();
    if (base.y == y) return;
    PendingMovePos = {base.x, y};
    HasPendingMovePos = true;
}

void PlayerStateContext::ApplyPendingPosition() {
    if (HasPendingMovePos && Rigidbody) Rigidbody->MovePosition(PendingMovePos);
}
