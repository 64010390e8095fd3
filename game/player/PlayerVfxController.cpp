#include "game/player/PlayerVfxController.h"

void PlayerVfxController::Describe(Fields& f) { FIELDS(blinkAlpha, blinkInterval); }
COMPONENT(PlayerVfxController)

void PlayerVfxController::StartInvincibilityBlink(float duration) {
    if (_view) _view->StartAlphaBlink(std::max(0.01f, duration), blinkAlpha, blinkInterval);
}
