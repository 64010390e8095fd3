#include "game/enemies/EnemyFacingState.h"

void EnemyFacingState::SetFacingRight(bool facingRight) {
    if (std::exchange(_isFacingRight, facingRight) != facingRight) OnFacingChanged(facingRight);
}

void EnemyFacingState::SetFacingFromDirection(Vec2 direction) {
    if (std::abs(direction.x) >= facingFlipThreshold) SetFacingRight(direction.x > 0);
}

void EnemyFacingState::Describe(Fields& f) {
    FIELDS(startFacingRight, facingFlipThreshold);
    SHOW(_isFacingRight);
}
COMPONENT(EnemyFacingState)
