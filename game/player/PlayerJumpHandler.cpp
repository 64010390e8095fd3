#include "game/player/PlayerJumpHandler.h"
#include "game/core/DebugModifier.h"
#include "game/core/ITutorial.h"
#include "game/core/ServiceLocator.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerSfxHelper.h"

void PlayerJumpHandler::OnUpdate(float dt) {
    if (!_context.IsGrounded) _coyoteTimer.Tick(dt);
    _jumpBufferTimer.Tick(dt);
}

void PlayerJumpHandler::QueueJump() {
    _jumpBufferTimer.SetDuration(_context.Config().jumpBufferTime);
    _bufferedJumpRequested = true;
}

static bool IsDoubleJumpLocked() {
    auto* lessons = ServiceLocator::Get<ITutorial>();
    return lessons && lessons->IsAbilityLocked(TutorialAbilityUnlock::DoubleJump);
}

PlayerJumpHandler::Jump PlayerJumpHandler::PossibleJump() {
    if (!_bufferedJumpRequested || Time::time - _lastJumpTime < _context.Config().jumpCooldown) return Jump::None;
    if (_context.IsGrounded || !_coyoteTimer.IsExpired()) return Jump::Ground;
    if (_context.VelocityY > JumpSpeed()) {               // a trampoline has just thrown him: a jump would only slow him down
        _bufferedJumpRequested = false;
        return Jump::None;
    }
    if (_doubleJumpEnabled && _airJumpsRemaining > 0 && !GameplayModifierManager::Active(GameplayModifierType::NoDoubleJump) && !IsDoubleJumpLocked()) return Jump::Air;
    if (_jumpBufferTimer.IsExpired()) _bufferedJumpRequested = false;
    return Jump::None;
}

float PlayerJumpHandler::JumpSpeed() const {
    return DebugModifier::Instance().JumpHeightOverride.value_or(_context.Config().jumpForce) * GameplayModifierManager::Multiplier(GameplayModifierType::JumpForceMultiplier);
}

void PlayerJumpHandler::PerformJump(Jump jump) {
    _bufferedJumpRequested = false;
    _jumpBufferTimer.Reset();
    if (jump == Jump::Air) {
        _airJumpsRemaining--;
        Launch(JumpSpeed(), _doubleJumpSound.get());
        _context.Controller->OnDoubleJump();
    } else {
        _coyoteTimer.Reset();
        Launch(JumpSpeed(), _jumpSound.get());
        _context.Controller->OnJump();
    }
    if (GameplayModifierManager::Active(GameplayModifierType::JumpCoin)) _context.Controller->OnJumpCoin();
}

void PlayerJumpHandler::ApplyExternalBounce(float bounceForce) {
    _coyoteTimer.Reset();
    Launch(bounceForce, _jumpSound.get());
    _context.Controller->OnJump();
}

void PlayerJumpHandler::Launch(float speed, SoundEventSO* sound) {
    _context.VelocityY = speed;
    _context.IsGrounded = false;
    _playJumpStartOnNextState = true;
    _lastJumpTime = Time::time;
    PlayerSfxHelper::Play(sound, _lastJumpSfxTime);
}

void PlayerJumpHandler::RefillAirJumps() {
    bool triple = GameplayModifierManager::Active(GameplayModifierType::TripleJump);
    _airJumpsRemaining = !_doubleJumpEnabled ? 0 : triple ? 2 : 1;
}

void PlayerJumpHandler::HandleLanding() {
    RefillAirJumps();
    _playJumpStartOnNextState = false;
    _context.Controller->OnLand();
}

void PlayerJumpHandler::OnBecameAirborne() { _coyoteTimer.SetDuration(_context.Config().coyoteTime); }

void PlayerJumpHandler::EnableDoubleJump(bool enabled) {
    _doubleJumpEnabled = enabled;
    if (!enabled) _airJumpsRemaining = 0;
}
