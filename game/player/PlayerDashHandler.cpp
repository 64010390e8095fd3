#include "game/player/PlayerDashHandler.h"
#include "game/core/DebugModifier.h"
#include "game/modifiers/GameplayModifierManager.h"

bool PlayerDashHandler::TryStartDash() {
    if (_context.IsRunOutActive) return false;
    if (GameplayModifierManager::Active(GameplayModifierType::NoDash)) {
        OnDashRejected();
        return false;
    }
    if (_context.IsDashing || !_context.Rigidbody) return false;
    if (_dashCooldownTimer > 0 && !GameplayModifierManager::Active(GameplayModifierType::InfiniteDash)) return false;

    const PlayerPhysicsConfigSO& config = _context.Config();
    const DebugModifier& debug = DebugModifier::Instance();
    _context.WasGroundedAtDashStart = _context.IsGrounded;
    _context.IsDashing = true;
    _context.VelocityY = 0;
    _dashTimer.SetDuration(Duration());
    _dashStartX = _context.Rigidbody->Position().x;
    _dashEndX = _dashStartX + debug.DashDistanceOverride.value_or(config.dashDistance);
    float farthest = debug.DashMaxOffsetOverride.value_or(config.dashMaxOffsetFromTargetX);
    if (farthest > 0) _dashEndX = std::min(_dashEndX, config.playerTargetX + farthest);
    OnDashStarted();
    return true;
}

void PlayerDashHandler::OnFixedUpdate(float dt) {
    if (_dashCooldownTimer > 0) _dashCooldownTimer -= dt;
    if (!_context.IsDashing) return;

    float progress = Clamp01(1 - _dashTimer.Remaining() / Duration());
    float exponent = DebugModifier::Instance().DashEaseExponentOverride.value_or(_context.Config().dashEaseExponent);
    float eased = exponent > 1 ? 1 - std::pow(1 - progress, exponent) : progress;
    _context.SetPendingPositionX(Lerp(_dashStartX, _dashEndX, eased));
    _context.Controller->OnDashUpdate(progress);
    if (!_dashTimer.Tick(dt)) return;
    EndDash();
    StartCooldown();
}

void PlayerDashHandler::CancelDash(bool applyCooldown) {
    if (!_context.IsDashing) return;
    EndDash();
    if (applyCooldown) StartCooldown();
}

void PlayerDashHandler::EndDash() {
    _context.IsDashing = false;
    _dashTimer.Reset();
    OnDashEnded();
}

float PlayerDashHandler::Duration() const {
    float duration = DebugModifier::Instance().DashDurationOverride.value_or(_context.Config().dashDuration);
    return std::max(0.01f, duration * GameplayModifierManager::Multiplier(GameplayModifierType::DashDurationMultiplier));
}

void PlayerDashHandler::StartCooldown() {
    _dashCooldownTimer = DebugModifier::Instance().DashCooldownOverride.value_or(_context.Config().dashCooldown);
}
