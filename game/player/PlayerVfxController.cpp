#include "game/player/PlayerVfxController.h"

void PlayerVfxController::Describe(Fields& f) { FIELDS(flashConfig); }
COMPONENT(PlayerVfxController)

void PlayerVfxController::StartInvincibilityBlink(float duration) {
    if (!_view) return;
    float alpha = flashConfig ? Clamp01(flashConfig->blinkAlpha) : 0.5f, interval = flashConfig ? std::max(0.01f, flashConfig->blinkInterval) : 0.2f;
    _view->StartAlphaBlink(std::max(0.01f, duration), alpha, interval);
}
