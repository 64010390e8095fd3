#include "game/player/PlayerSlideHandler.h"
#include "game/player/PlayerSfxHelper.h"

bool PlayerSlideHandler::TryStartSlide(bool forceGroundSlide, bool ignoreCooldown, bool isSteepSlopeSlide) {
    if ((_slideCooldownTimer > 0 && !ignoreCooldown) || _context.IsRunOutActive) return false;
    if (!forceGroundSlide && !_context.IsGrounded) return TryStartDownDash();
    if (_context.IsOnSlope && _context.IsSlopeUphill && !isSteepSlopeSlide) return false;
    if (_isSteepSlopeSlide && isSteepSlopeSlide) return true;

    const PlayerPhysicsConfigSO& config = _context.Config();
    _slideTimer.SetDuration(config.slideDuration);
    if (!isSteepSlopeSlide) _slideCooldownTimer = config.slideCooldown;
    _isSliding = true;
    _isSteepSlopeSlide = isSteepSlopeSlide;
    _slideStartedInAir = !_context.IsGrounded;
    OnStartSlide();
    PlayerSfxHelper::Play(_slideSound.get(), _lastSlideSfxTime);
    return true;
}

bool PlayerSlideHandler::TryStartDownDash() {
    if (_airDownDashTriggered) return false;
    const PlayerPhysicsConfigSO& config = _context.Config();
    float speed = config.jumpForce * config.downDashForceMultiplier;
    if (config.MaxFallSpeed() > 0) speed = std::min(speed, config.MaxFallSpeed());
    _context.VelocityY = -speed;
    _airDownDashTriggered = true;
    PlayerSfxHelper::Play(_slideSound.get(), _lastSlideSfxTime);
    _context.Controller->OnDownDash();
    return true;
}

void PlayerSlideHandler::OnFixedUpdate(float dt) {
    if (_slideCooldownTimer > 0) _slideCooldownTimer -= dt;
    if (!_isSliding || _isSteepSlopeSlide) return;
    if (_context.IsOnSlope && _context.IsSlopeUphill) return EndSlide();
    _slideTimer.Tick(_context.IsOnSlope ? dt / 2 : dt);   // downhill it lasts longer
    if (_slideTimer.IsExpired()) EndSlide();
}

void PlayerSlideHandler::EndSlide() {
    if (!_isSliding) return;
    _isSliding = _isSteepSlopeSlide = _slideStartedInAir = false;
    OnEndSlide();
}

void PlayerSlideHandler::EndSteepSlopeSlide() { if (_isSteepSlopeSlide) EndSlide(); }

void PlayerSlideHandler::HandleLanding() {
    if (std::exchange(_airDownDashTriggered, false)) OnDownDashLanded();
    if (_slideStartedInAir && !_isSteepSlopeSlide) EndSlide();
}
