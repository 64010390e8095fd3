#include "game/player/PlayerCollisionHandler.h"
#include "game/core/calls.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"

static constexpr float MinLifeLostInvincibility = 0.5f, DefaultLifeLostInvincibility = 1;   // seconds

void PlayerCollisionHandler::OnUpdate(float dt) {
    if (_invincibilityTimer.Tick(dt)) RemoveInvincibility();
}

void PlayerCollisionHandler::OnHit(const std::string& cause) {
    Vibrate();
    GameplayManager* run = GameplayManager::Instance.get();
    if (!run || IsInvincible() || run->IsPreGamePhase() || _context.Controller->IsShieldEnabled()) return;
    run->LoseLife(cause);
}

void PlayerCollisionHandler::OnLifeLost() {
    if (_context.VfxController) _context.VfxController->PlayHitFlash();
    PlaySfx(_lifeLostSound.get());
    GameplayManager* run = GameplayManager::Instance.get();
    float duration = run && run->config ? run->config->reviveInvincibilityDuration : DefaultLifeLostInvincibility;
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
