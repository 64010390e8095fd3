#include "game/player/PlayerCollisionHandler.h"
#include "game/core/IRun.h"
#include "game/core/calls.h"
#include "game/profile/PlayerManager.h"

static constexpr float MinLifeLostInvincibility = 0.5f, DefaultLifeLostInvincibility = 1;   // seconds
static constexpr float BubbleWarning = 2;                 // seconds before it bursts

void PlayerCollisionHandler::OnUpdate(float dt) {
    if (_invincibilityTimer.Tick(dt) && _context.VfxController) _context.VfxController->StopInvincibilityBlink();
    const bool wasSafe = _bubbleTimer.Remaining() > BubbleWarning;
    const bool burst = _bubbleTimer.Tick(dt);
    if (!_context.VfxController) return;
    if (burst) _context.VfxController->ShowBubble(false);
    else if (wasSafe && _bubbleTimer.Remaining() <= BubbleWarning) _context.VfxController->StartInvincibilityBlink(BubbleWarning);
}

void PlayerCollisionHandler::OnHit(const std::string& cause) {
    Vibrate();
    IRun* run = IRun::Current();
    if (run && !IsInvincible() && !run->IsPreGamePhase() && !_context.Controller->IsShieldEnabled()) run->LoseLife(cause);
}

void PlayerCollisionHandler::OnLifeLost() {
    if (_context.View) _context.View->Flinch();
    if (_context.VfxController) _context.VfxController->PlayHitFlash();
    PlaySfx(_lifeLostSound.get());
    IRun* run = IRun::Current();
    float duration = run && run->ReviveInvincibility ? *run->ReviveInvincibility : DefaultLifeLostInvincibility;
    SetInvincible(std::max(duration, MinLifeLostInvincibility));
}

bool PlayerCollisionHandler::IsInvincible() const {
    return !_invincibilityTimer.IsExpired() || !_bubbleTimer.IsExpired() || (PlayerManager::Instance && PlayerManager::Instance->GodMode());
}

void PlayerCollisionHandler::SetInvincible(float duration) {
    duration = std::max(duration, _invincibilityTimer.Remaining());   // a portal doesn't shorten the protection after a hit
    _invincibilityTimer.SetDuration(duration);
    if (_context.VfxController) _context.VfxController->StartInvincibilityBlink(duration);
}

void PlayerCollisionHandler::Protect(float duration) {
    if (duration <= 0) return;                            // the bubble would never burst
    _bubbleTimer.SetDuration(duration);
    if (_context.VfxController) _context.VfxController->ShowBubble(true);
}

void PlayerCollisionHandler::RemoveInvincibility() {
    _invincibilityTimer.Reset();
    const bool hadBubble = !_bubbleTimer.IsExpired();
    _bubbleTimer.Reset();
    if (!_context.VfxController) return;
    _context.VfxController->StopInvincibilityBlink();
    if (hadBubble) _context.VfxController->ShowBubble(false);
}
