#include "game/player/PlayerCollisionHandler.h"
#include "game/core/IRun.h"
#include "game/core/calls.h"
#include "game/profile/PlayerManager.h"

static constexpr float MinLifeLostInvincibility = 0.5f, DefaultLifeLostInvincibility = 1;   // seconds

void PlayerCollisionHandler::OnUpdate(float dt) {
    if (_invincibilityTimer.Tick(dt)) RemoveInvincibility();
}

void PlayerCollisionHandler::OnHit(const std::string& cause) {
    Vibrate();
    IRun* run = IRun::Current();
    if (!run || IsInvincible() || run->IsPreGamePhase() || _context.Controller->IsShieldEnabled()) return;
    run->LoseLife(cause);
}

void PlayerCollisionHandler::OnLifeLost() {
    if (_context.VfxController) _context.VfxController->PlayHitFlash();
    PlaySfx(_lifeLostSound.get());
    IRun* run = IRun::Current();
    float duration = run && run->ReviveInvincibility ? *run->ReviveInvincibility : DefaultLifeLostInvincibility;
    SetInvincible(std::max(duration, MinLifeLostInvincibility));
}

bool PlayerCollisionHandler::IsInvincible() const {
    return !_invincibilityTimer.IsExpired() || (PlayerManager::Instance && PlayerManager::Instance->GodMode());
}

void PlayerCollisionHandler::SetInvincible(float duration) {
    _invincibilityTimer.SetDuration(duration);
    if (_context.VfxController) _context.VfxController->StartInvincibilityBlink(duration);
}

void PlayerCollisionHandler::RemoveInvincibility() {
    _invincibilityTimer.Reset();
    if (_context.VfxController) _context.VfxController->StopInvincibilityBlink();
}
