// The second half of the player controller: what follows when its parts report something, how the run moves the
// character, and the picture.
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/camera/CameraManager.h"
#include "game/core/DebugModifier.h"
#include "game/core/IGroundListener.h"
#include "game/core/IRun.h"
#include "game/core/calls.h"
#include "game/level/ScrollService.h"
#include "game/player/IShockwaveDamageable.h"
#include "game/player/PlayerController.h"

static constexpr float RunOutGroundProbeUp = 4, RunOutGroundProbeSkin = 0.02f;
static constexpr float ShockwaveShakeIntensity = 0.5f, ShockwaveShakeDuration = 0.2f;
static constexpr float VisibleLift = 0.12f, HighestLift = 2;   // units in one frame: a smaller lift isn't smoothed, and a larger one is a new position
static constexpr float PictureFallSpeed = 30;             // units per second: as fast as the end of a high jump
// The character leans when it is farther from its place than ReturnVisibleFrom, and by ReturnVisibleGain for each unit more.
static constexpr float ReturnVisibleFrom = 0.06f, ReturnVisibleGain = 5;

Vec3 PlayerController::GetBodyCenter() const {
    if (characterCollider) return characterCollider->WorldBounds().Center().xy();
    return _context.Rigidbody ? Vec3(_context.Rigidbody->Position()) : gameObject->Position();
}

// ---- ground and air ----

void PlayerController::HandleLanding() {
    _jump.HandleLanding();
    _slide.HandleLanding();
    _context.CurrentState = PlayerState::Running;
    UpdateViewByState();
}

void PlayerController::HandleBecameAirborne() {
    _jump.OnBecameAirborne();
    if (_context.CurrentState == PlayerState::Jumping || _context.IsDashing) return;
    _slide.EndSlide();
    _context.CurrentState = PlayerState::Jumping;
    if (_context.View) _context.View->PlayJump();
}

void PlayerController::HandleNewGround(Collider* ground) {
    static std::vector<IGroundListener*> listeners;
    listeners.clear();
    for (const GameObject* object = ground->gameObject; object; object = object->Parent()) object->GetComponents(listeners);
    for (IGroundListener* listener : listeners) listener->OnPlayerLanded(*this);
}

void PlayerController::Throw(Vec2 velocity) {
    _dash.CancelDash(true);
    _movement.Push(velocity.x);
    if (velocity.y > 0) {
        _slide.EndSlide();
        _slide.ResetDownDash();
        _jump.ApplyExternalBounce(velocity.y);
        _context.CurrentState = PlayerState::Jumping;
        if (_context.View) _context.View->PlayJump();
    } else if (!_context.IsGrounded) _context.VelocityY = velocity.y;
}

// ---- slide and fast drop ----

void PlayerController::HandleSteepSlopeEnter() {
    if (!_slide.IsSliding()) _slide.TryStartSlide(true, true, true);
}

void PlayerController::HandleStartSlide() {
    SetColliderShape(true);
    _context.CurrentState = PlayerState::Sliding;
    OnStartSlide();
    OnSlide();
}

void PlayerController::HandleEndSlide() {
    SetColliderShape(false);
    _context.CurrentState = PlayerState::Running;
    UpdateViewByState();
    OnEndSlide();
}

void PlayerController::SetColliderShape(bool sliding) {
    auto* capsule = dynamic_cast<CapsuleCollider*>(characterCollider.get());
    if (!capsule) return;
    const PlayerPhysicsConfigSO& config = _context.Config();
    Vec2 size = _normalColliderSize;
    capsule->size = sliding ? size * Vec2{config.slideColliderWidthMult, config.slideColliderHeightMult} : size;
    capsule->offset = _normalColliderOffset - Vec2{0, sliding ? size.y * config.slideColliderOffsetDownMult : 0};
    capsule->direction = sliding ? CapsuleDirection::Horizontal : _normalColliderDirection;
}

void PlayerController::HandleDownDashLanded() {
    PerformDownDashShockwave();
    OnDownDashLanded(_context.LastGroundCollider.get());
}

void PlayerController::PerformDownDashShockwave() {
    const PlayerPhysicsConfigSO& config = _context.Config();
    if (config.downDashShockwaveRadius <= 0 || !config.downDashShockwaveLayers.bits) return;
    static std::array<Ref<Collider>, 16> hits;
    int count = OverlapCircle(_context.Rigidbody->Position(), config.downDashShockwaveRadius, config.downDashShockwaveLayers, hits, Triggers::Include);
    for (int i = 0; i < count; i++) {
        Ref<Collider> hit = std::exchange(hits[size_t(i)], nullptr);
        if (!hit || hit->gameObject == gameObject) continue;
        if (auto damageable = hit->GetComponent<IShockwaveDamageable>()) damageable->OnShockwaveHit();
    }
    ShakeCamera(ShakeChannel::Hit, ShockwaveShakeIntensity, ShockwaveShakeDuration);
}

// ---- dash: it can speed up the world and move the camera back ----

void PlayerController::HandleDashStarted() {
    const PlayerPhysicsConfigSO& config = _context.Config();
    const DebugModifier& debug = DebugModifier::Instance();
    if (IRun::Current() && debug.DashCameraFollowOverride.value_or(config.dashCameraFollow))
        IRun::Current()->SetSpeedMultiplier(DashSpeedKey, debug.DashScrollBoostOverride.value_or(config.dashScrollBoostMultiplier));
    auto* camera = CameraManager::Instance.get();
    if (camera && debug.DashZoomOutOverride.value_or(config.dashZoomOut)) {
        const float percent = debug.DashZoomOutPercentOverride.value_or(config.dashZoomOutPercent);
        _dashCameraZ = (percent / 100 + 1) * camera->BaseZ();
        if (camera->SegmentZoom().TargetZ() > _dashCameraZ)   // it may be farther back already, as before the gate
            camera->ForceZoom(_dashCameraZ, debug.DashZoomTransitionOverride.value_or(config.dashZoomTransitionDuration));
    }
    UpdateViewByState();
    OnDashStarted();
}

void PlayerController::HandleDashEnded() {
    const PlayerPhysicsConfigSO& config = _context.Config();
    const DebugModifier& debug = DebugModifier::Instance();
    if (IRun::Current()) IRun::Current()->RemoveSpeedMultiplier(DashSpeedKey);
    auto* camera = CameraManager::Instance.get();
    if (camera && camera->SegmentZoom().TargetZ() == _dashCameraZ)   // unless something else has moved it meanwhile
        camera->ResetZoom(debug.DashZoomTransitionOverride.value_or(config.dashZoomTransitionDuration));
    UpdateViewByState();
    OnDashEnded();
}

void PlayerController::HandleDashRejected() {
    PlaySfx("refused");
    if (_context.VfxController) _context.VfxController->PlayHitFlash();
}

// ---- moved by the run ----

void PlayerController::ForceIdle() {
    _context.VelocityY = 0;
    _dash.CancelDash(false);
    _movement.StopPush();
    _context.IsRunOutActive = false;
    _slide.EndSlide();
    _slide.ResetDownDash();
    _jump.ForgetQueuedJump();                             // requested before, and not meant for when it runs again
    _jump.RefillAirJumps();                               // it may stand on the ground from now on, without a landing
    _context.CurrentState = PlayerState::Running;
    _context.IsGrounded = true;
    _context.LastGroundCollider = nullptr;                // it may have been placed on other ground
    _context.StandsIdle = true;
    UpdateView();                                         // before PlayIdle, or the end of a slide would replace that
    if (_context.View) _context.View->PlayIdle();
}

void PlayerController::StartRunOut(float targetWorldX, float speed) {
    _runOutTargetX = targetWorldX;
    _runOutSpeed = std::max(0.f, speed);
    _context.IsRunOutActive = true;
    _dash.CancelDash(true);
    _context.CurrentState = PlayerState::Running;
    UpdateViewByState();
}

void PlayerController::HandleRunOut() {
    if (!_context.IsRunOutActive) return;
    float x = _context.NextPosition().x;
    bool arrives = x >= _runOutTargetX - 0.001f;
    _context.SetPendingPositionX(arrives ? _runOutTargetX : std::min(_runOutTargetX, x + _runOutSpeed * Time::fixedUnscaledDeltaTime));
    if (!arrives) return;
    _context.IsRunOutActive = false;
    if (_context.View) _context.View->PlayIdle();
}

bool PlayerController::TryPrepareRunOutGrounding(Vec2 groundProbeOrigin, float groundProbeDistance, float fallbackGroundY) {
    if (!_context.Rigidbody) return false;
    _dash.CancelDash(true);
    _slide.EndSlide();
    _slide.ResetDownDash();

    float y = fallbackGroundY;
    float probeLength = std::max(0.1f, groundProbeDistance + RunOutGroundProbeUp);
    auto ground = Raycast(groundProbeOrigin + Vec2{0, RunOutGroundProbeUp}, {0, -1}, probeLength, _context.GroundLayerMask);
    if (ground) {
        y = ground->point.y - (groundCheck->Position().y - gameObject->Position().y) + RunOutGroundProbeSkin;
        _context.LastGroundCollider = ground->collider;
    }
    if (std::isnan(y)) return false;

    _context.ClearPendingPosition();
    if (Enabled()) _viewYOffset += std::max(0.f, _context.Rigidbody->Position().y - y);   // the picture comes down after it, unless a teleport hides it
    _context.Rigidbody->SetPosition({_context.Rigidbody->Position().x, y});
    PlacePicture();                                       // at once, or the fall would throw up a scarf, and the next frame throw it down
    _context.VelocityY = 0;
    _context.IsGrounded = true;
    _context.IsOnSlope = false;
    _context.CurrentState = PlayerState::Running;
    return true;
}

// ---- the picture ----

void PlayerController::UpdateViewByState() {
    if (!_context.View) return;
    if (_context.IsDashing) return _context.View->PlayDash();
    switch (_context.CurrentState) {
        case PlayerState::Sliding: return _context.View->PlaySlide();
        case PlayerState::Running: return _context.StandsIdle ? _context.View->PlayIdle() : _context.View->PlayRun();
        case PlayerState::Jumping:
            if (_jump.PlayJumpStartOnNextState()) _context.View->PlayJumpStart();
            return _jump.ClearJumpStartFlag();
        case PlayerState::Dead: return;
    }
}

void PlayerController::UpdateView() {
    // returning to its place on the screen it leans, more when it is farther away
    float distance = _context.TargetX - _context.Rigidbody->Position().x;
    float haste = _context.IsReturningToTargetX ? Clamp01((std::abs(distance) - ReturnVisibleFrom) * ReturnVisibleGain) : 0;

    if (_context.View) {
        const bool comesDown = _viewYOffset > VisibleLift;    // only the picture: the body is on the ground already
        _context.View->SetIsGrounded(_context.IsGrounded && !comesDown);
        _context.View->SetIsSliding(_slide.LooksLow());
        _context.View->SetYVelocity(comesDown ? -PictureFallSpeed : _context.VelocityY);
        _context.View->SetReturnToXRatio(haste);
    }
    if (viewContainer) {
        const PlayerPhysicsConfigSO& config = _context.Config();
        float wanted = (distance >= 0 ? -1 : 1) * std::max(0.f, config.returnTiltMaxAngle) * haste;
        _currentTiltAngle = Lerp(_currentTiltAngle, wanted, Clamp01(Time::deltaTime * config.returnTiltSmoothing));
        if (std::abs(_currentTiltAngle) < 0.1f) _currentTiltAngle = 0;
        viewContainer->SetLocalRotation(Quat::Angle(_currentTiltAngle));
        EaseLanding();
    }
}

// A jump that ends a little short is lifted onto the edge at once, and one that ends at the gate is put on the ground. The picture
// follows smoothly, also while the next jump begins.
void PlayerController::EaseLanding() {
    float smoothing = _context.Config().slopeViewSmoothing, y = gameObject->Position().y;
    float climb = _context.IsSlopeUphill ? WorldSpeed() * std::tan(_context.CurrentSlopeAngle * DegToRad) : 0;   // up a steep bridge
    float lift = y - std::exchange(_lastY, y) - std::max(climb, _context.VelocityY) * Time::deltaTime;
    if (lift > VisibleLift && lift < HighestLift) _viewYOffset -= lift;
    const float eased = _viewYOffset * (smoothing > 0 ? 1 - Clamp01(Time::deltaTime * smoothing) : 0);
    _viewYOffset = std::max(eased, _viewYOffset - PictureFallSpeed * Time::deltaTime);
    if (std::abs(_viewYOffset) < 0.001f) _viewYOffset = 0;
    PlacePicture();
}

void PlayerController::PlacePicture() {
    if (!viewContainer) return;
    Vec3 place = viewContainer->LocalPosition();
    viewContainer->SetLocalPosition({place.x, _viewRestY + _viewYOffset, place.z});
}

void PlayerController::UpdateGroundedIndicator() {
    if (!groundedIndicator) return;
    groundedIndicator->SetEnabled(!IRun::Current() || IRun::Current()->ShowPlayerGroundedIndicator());
    groundedIndicator->color = _context.IsOnSlope ? slopeColor : _context.IsGrounded ? groundedColor : airborneColor;
}
