#include "game/player/PlayerMovementHandler.h"
#include "game/core/IRun.h"
#include "game/core/TimeManager.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"

namespace {
// ---- standing: units, seconds, units per second ----
constexpr float GroundCheckRadiusSpeedScale = 0.015f;     // the faster the world, the larger the radius
constexpr float RisingSignificantlyThreshold = 1;         // rising faster, the character isn't on the ground, even while it touches it
constexpr float SideGuardRayUp = 0.1f, SideGuardExtraDist = 0.08f, MinGroundNormalY = 0.15f;   // walls are no ground
constexpr float SlopeGroundGraceTime = 0.1f;

// ---- slopes: degrees ----
constexpr int SlopeRayCount = 3;
constexpr float SlopeRaySpread = 0.25f, SlopeDetectionOriginUp = 0.1f, SlopeRayDistance = 0.5f;
constexpr float MinSlopeNormalY = 0.1f, MaxValidSlopeAngle = 85, MinSlopeAngleThreshold = 2;
constexpr int SteepSlopeStepsRequired = 3;
constexpr float SlopeAngleSpreadFilter = 25, SteepSlopeExitHysteresis = 5, MinSteepSlopeExitAngle = 5, MinSteepSlopeAngle = 20;

// ---- back to the target x ----
constexpr float PostDashGraceTime = 0.25f, PostDashBlendTime = 1.2f, PostDashSmoothTimeMax = 1;

// ---- thrown along the road ----
constexpr float PushTime = 0.6f, SlowestWorld = 0.3f;     // seconds; share of the speed that is left when thrown back

// ---- falling and following the ground ----
constexpr float DefaultGravity = 50;
constexpr float AntiTunnelMinFallSpeed = 1, AntiTunnelMinFallDist = 0.01f, AntiTunnelExtraDist = 0.1f, AntiTunnelOriginUp = 0.4f;
constexpr float RayInsideColliderThreshold = 0.001f;      // a shorter hit means that the ray began inside
constexpr float GroundSnapOriginUp = 0.5f, GroundSnapDistance = 1.5f;
constexpr float GroundSnapEmergencyUp = 2, GroundSnapEmergencyDistance = 3.5f;
constexpr float MaxSnapStep = 0.5f;
constexpr float OneWayReach = 0.1f;                       // feet in the air that are deeper below a one-way platform pass it
}

void PlayerMovementHandler::OnFixedUpdate(float dt) {
    if (_context.Rigidbody && _context.GroundCheck) {
        Vec3 offset = _context.GroundCheck->Position() - _context.Rigidbody->gameObject->Position();
        _feet = _context.Rigidbody->Position() + offset.xy();
        _feetBefore = _feet.y;
        RideOnGround();
    }
    CheckGround(dt);
    DetectSlope();
}

void PlayerMovementHandler::ApplyXLockAndGravity(float dt) {
    if (!_context.Rigidbody) return;
    if (_pushTimer > 0) SurgeAhead(dt);
    ReturnToTargetX(dt);
    ApplyGravity(dt);
}

// The rays start higher than the feet, which may still be on their way up through a platform.
std::optional<RayHit> PlayerMovementHandler::GroundBelow(Vec2 from, float distance) const {
    RayHit hits[8];
    int count = Raycast(from, {0, -1}, distance, _context.GroundLayerMask, hits);
    for (const RayHit& hit : std::span(hits, size_t(count)))
        if (!hit.collider->oneWay || CameFromAbove(hit)) return hit;
    return std::nullopt;
}

static bool IsInside(const RayHit& hit) { return hit.distance < RayInsideColliderThreshold; }

std::optional<RayHit> PlayerMovementHandler::SurfaceOver(Vec2 feet) const {
    auto ground = GroundBelow(feet + Vec2{0, GroundSnapEmergencyUp}, GroundSnapEmergencyDistance);
    return ground && !IsInside(*ground) ? ground : std::nullopt;
}

// A ray that begins in a one-way platform doesn't find it: a steep bridge rises past the feet from one step to the next.
std::optional<RayHit> PlayerMovementHandler::GroundAt(Vec2 feet, float up, float distance) const {
    auto over = SurfaceOver(feet);
    return over && over->collider->oneWay && over->point.y > feet.y ? over : GroundBelow(feet + Vec2{0, up}, distance);
}

// A one-way platform is ground for feet that were above it one step earlier, however both have moved since.
bool PlayerMovementHandler::CameFromAbove(const RayHit& ground) const {
    if (_context.IsGrounded && ground.collider == _context.LastGroundCollider) return true;
    Vec2 way = ground.collider->WaySinceStep();
    float before = ground.point.y - way.x * ground.normal.x / ground.normal.y;   // a slope that comes nearer rises under the feet,
    before = std::max(before, ground.collider->WorldBounds().min.y);             // but only from its lower end on
    return before - way.y <= _feetBefore + OneWayReach;
}

// ---- finding the ground ----

// Ground that moves up or down carries the character along.
void PlayerMovementHandler::RideOnGround() {
    if (!_context.IsGrounded || !_context.LastGroundCollider) return;
    float rise = _context.LastGroundCollider->WaySinceStep().y;
    if (rise == 0) return;
    _feet.y += rise;
    _context.SetPendingPositionY(_context.NextPosition().y + rise);
}

float PlayerMovementHandler::ScaledCheckRadius() const {
    float worldSpeed = WorldSpeed();
    return _context.Config().groundCheckRadius + std::abs(worldSpeed) * GroundCheckRadiusSpeedScale;
}

void PlayerMovementHandler::CheckGround(float dt) {
    if (!_context.GroundCheck) return SetAirborne();

    float radius = ScaledCheckRadius();
    if (OverlapCircle(_feet, radius, _context.GroundLayerMask)) {
        if (_context.VelocityY > RisingSignificantlyThreshold) return SetAirborne();
        auto ground = GroundAt(_feet, SideGuardRayUp, radius + SideGuardRayUp + SideGuardExtraDist);
        if (!ground || ground->normal.y <= MinGroundNormalY) return SetAirborne();

        // Feet that have sunk into the far edge of a hole are lifted onto it, or fall when it is too high. A dash in the air lands only that way,
        // or on a lift that rises up to it.
        bool sunk = IsInside(*ground), isReached = ground->collider->WaySinceStep().y > 0 && ground->point.y >= _feet.y;
        bool airDash = _context.IsDashing && !_context.WasGroundedAtDashStart && !isReached;
        if (sunk ? !SurfaceOver(_feet) : airDash) return SetAirborne();
        _context.WasGroundedAtDashStart = true;           // from here on it counts as a dash along the ground

        _context.VelocityY = std::max(_context.VelocityY, 0.f);
        _slopeGroundGraceTimer = SlopeGroundGraceTime;
        _wasOnSlopeWhenGrounded = _context.IsOnSlope;
        SetGrounded(ground->collider.get());
    } else if (_wasOnSlopeWhenGrounded && _slopeGroundGraceTimer > 0 && _context.VelocityY <= 0) {
        _slopeGroundGraceTimer -= dt;
        SetGrounded(nullptr);
    } else SetAirborne();
}

void PlayerMovementHandler::SetGrounded(Collider* ground) {
    bool lands = !std::exchange(_context.IsGrounded, true);
    if (!lands && (!ground || _context.LastGroundCollider == ground)) return;
    if (ground) {
        _context.LastGroundCollider = ground;
        _context.GravityFactor = 1;
    }
    if (lands) OnBecameGrounded();                        // handlers of these may throw it up again at once
    if (ground) OnLandedOnCollider(ground);
}

void PlayerMovementHandler::SetAirborne() {
    _slopeGroundGraceTimer = 0;
    _wasOnSlopeWhenGrounded = false;
    if (std::exchange(_context.IsGrounded, false)) OnBecameAirborne();
}

// ---- slopes ----

void PlayerMovementHandler::DetectSlope() {
    _context.IsOnSlope = _context.IsSlopeUphill = false;
    _context.CurrentSlopeAngle = 0;
    if (!_context.IsGrounded) return EndSteepSlope();

    int hits = 0;
    float least = Infinity, most = 0, sum = 0, normalX = 0;
    for (int i = 0; i < SlopeRayCount; i++) {
        float side = 2 * SlopeRaySpread * (float(i) / (SlopeRayCount - 1) - 0.5f);
        auto hit = GroundBelow(_feet + Vec2{side, SlopeDetectionOriginUp}, SlopeRayDistance);
        if (!hit || hit->normal.y <= MinSlopeNormalY) continue;
        float angle = std::acos(Clamp(hit->normal.y, -1.f, 1.f)) * RadToDeg;
        if (angle > MaxValidSlopeAngle) continue;
        hits++;
        least = std::min(least, angle);
        most = std::max(most, angle);
        sum += angle;
        normalX += hit->normal.x;
    }
    if (!hits) return;

    float angle = sum / float(hits);
    _context.CurrentSlopeAngle = angle;
    _context.IsOnSlope = angle >= std::max(MinSlopeAngleThreshold, _context.Config().slopeAngleThreshold);
    float clearlyUphill = std::max(0.01f, std::sin(angle * DegToRad) * 0.3f);
    _context.IsSlopeUphill = _context.IsOnSlope && normalX / float(hits) < -clearlyUphill;
    UpdateSteepSlope(angle, most - least, hits);
}

void PlayerMovementHandler::UpdateSteepSlope(float angle, float spread, int hits) {
    float steep = _context.Config().autoSlideOnSteepSlopeAngle;
    if (steep <= 0 || _context.IsSlopeUphill) {
        EndSteepSlope();
        if (_context.IsSlopeUphill) _steepSlopeSteps = 0;
        return;
    }
    if (hits >= 2 && spread > SlopeAngleSpreadFilter) {   // at an edge
        _steepSlopeSteps = 0;
        return;
    }
    if (_isOnSteepSlope) {
        bool leaves = angle < std::max(MinSteepSlopeExitAngle, steep - SteepSlopeExitHysteresis);
        _notSteepSlopeSteps = leaves ? _notSteepSlopeSteps + 1 : 0;
        if (_notSteepSlopeSteps >= SteepSlopeStepsRequired) EndSteepSlope();
    } else {
        bool enters = angle >= MinSteepSlopeAngle && angle >= steep;
        _steepSlopeSteps = enters ? _steepSlopeSteps + 1 : 0;
        if (_steepSlopeSteps < SteepSlopeStepsRequired) return;
        _isOnSteepSlope = true;
        _steepSlopeSteps = 0;
        OnSteepSlopeEnter();
    }
}

void PlayerMovementHandler::EndSteepSlope() {
    if (!_isOnSteepSlope) return;
    _isOnSteepSlope = false;
    _steepSlopeSteps = _notSteepSlopeSteps = 0;
    OnSteepSlopeExit();
}

// ---- thrown along the road ----

void PlayerMovementHandler::Push(float speed) {
    StopPush();
    _pushedWorldSpeed = WorldSpeed();
    if (speed == 0 || _pushedWorldSpeed <= 0) return;
    _pushSpeed = speed;
    _pushTimer = PushTime;
}

void PlayerMovementHandler::StopPush() {
    if (_pushTimer > 0 && IRun::Current()) IRun::Current()->RemoveSpeedMultiplier(PushSpeedKey);
    _pushTimer = 0;
}

float PlayerMovementHandler::PushSpeed() const { return _pushTimer > 0 ? _pushSpeed * _pushTimer / PushTime : 0; }

// On the screen the character moves only a little; the rest of the push makes the world scroll faster or slower.
void PlayerMovementHandler::SurgeAhead(float dt) {
    if (_pushTimer <= dt || !IRun::Current()) return StopPush();
    _pushTimer -= dt;
    float speed = PushSpeed(), reach = _context.Config().dashMaxOffsetFromTargetX;
    IRun::Current()->SetSpeedMultiplier(PushSpeedKey, std::max(SlowestWorld, 1 + speed / _pushedWorldSpeed));
    float x = _context.NextPosition().x, farthest = _context.TargetX + (speed > 0 ? reach : -reach);
    _context.SetPendingPositionX(MoveTowards(x, farthest, std::abs(speed) * dt));
}

// ---- back to the target x ----

void PlayerMovementHandler::ReturnToTargetX(float dt) {
    const PlayerPhysicsConfigSO& config = _context.Config();

    // after a dash: first wait, then set off slowly
    if (std::exchange(_wasDashing, _context.IsDashing) && !_context.IsDashing) {
        _returnToXVelocity = 0;
        _postDashGraceTimer = PostDashGraceTime;
        _postDashBlendTimer = PostDashBlendTime;
    }
    if (_postDashGraceTimer > 0) _postDashGraceTimer -= dt;
    if (_postDashBlendTimer > 0) _postDashBlendTimer -= dt;

    bool busy = _context.IsDashing || _context.IsRunOutActive || _context.StandsIdle || _context.CurrentState == PlayerState::Jumping || _context.CurrentState == PlayerState::Sliding;
    _context.IsReturningToTargetX = false;
    const bool standsFirm = _context.IsGrounded && !_context.IsOnSlope && _context.VelocityY <= 0.001f;
    if (busy || !standsFirm || !config.lockXToTargetWhileGrounded || _postDashGraceTimer > 0) {
        _returnToXVelocity = 0;
        return;
    }
    float x = _context.NextPosition().x;
    if (std::abs(_context.TargetX - x) <= config.lockXEpsilon) return;

    float smoothTime = std::max(0.01f, config.returnToStartSmoothTime);
    if (_postDashBlendTimer > 0) {
        float blend = 1 - std::min(1.f, _postDashBlendTimer / PostDashBlendTime);
        smoothTime = Lerp(PostDashSmoothTimeMax, smoothTime, std::min(1.f, blend * blend));
    }
    float limit = std::max(config.lockXEpsilon, config.lockXMaxCorrectionPerFixed * dt);
    float change = Clamp(SmoothDamp(x, _context.TargetX, _returnToXVelocity, smoothTime, Infinity, dt) - x, -limit, limit);
    if (std::abs(change) <= config.lockXEpsilon) return;
    _context.IsReturningToTargetX = true;
    _context.SetPendingPositionX(x + change);
}

// ---- falling and following the ground ----

void PlayerMovementHandler::ApplyGravity(float dt) {
    float y = _context.NextPosition().y;
    float& velocity = _context.VelocityY;
    _context.FallSpeed = 0;

    if (_context.IsDashing) {                             // no gravity: a dash in the air keeps its height
        if (_context.IsGrounded) SnapToGround();
        return;
    }
    if (_context.IsGrounded) {
        if (velocity > RisingSignificantlyThreshold) {    // a jump begins
            _context.IsGrounded = false;
            return _context.SetPendingPositionY(y + velocity * dt);
        }
        velocity = std::max(velocity, 0.f);
        return SnapToGround();
    }

    float gravity = DefaultGravity, maxFallSpeed = 0;
    if (const PlayerPhysicsConfigSO* config = _context.PhysicsConfig.get()) {
        gravity = config->gravityScale * (Physics::gravity.y < 0 ? -Physics::gravity.y : DefaultGravity);
        maxFallSpeed = config->MaxFallSpeed();
        float speed = std::abs(velocity);
        if (config->apexVelocityThreshold > 0 && speed > 0.01f && speed < config->apexVelocityThreshold) gravity *= config->apexGravityMultiplier;
        else if (velocity < 0) gravity *= config->fallGravityMultiplier;
    }
    gravity *= _context.GravityFactor * GameplayModifierManager::Multiplier(GameplayModifierType::GravityMultiplier);
    if (maxFallSpeed > 0) gravity = std::min(gravity, maxFallSpeed / std::max(dt, 0.001f));
    const float before = velocity;
    velocity -= gravity * dt;
    if (maxFallSpeed > 0) velocity = std::max(velocity, -maxFallSpeed);
    _context.FallSpeed = std::max(0.f, -velocity);

    // Longer steps draw the same arc as the usual ones, so that a jump is as high on every phone.
    float nextY = y + velocity * dt + (before - velocity) * (dt - TimeManager::UsualPhysicsStep) / 2;

    // a fast fall lands on what it would pass through, also on an edge that arrives below the feet meanwhile
    if (velocity < -AntiTunnelMinFallSpeed && y - nextY > AntiTunnelMinFallDist) {
        const Vec2 from = _context.GroundCheck ? _feet : _context.Rigidbody->Position();
        const float reach = y - nextY + AntiTunnelExtraDist + AntiTunnelOriginUp;
        const float arriving = WorldStep() > 0 ? std::max(WorldStep(), WorldSpeed() * dt) : 0;   // on a slow phone, the road moves on by several steps at once
        for (float ahead : {0.f, arriving}) {
            auto ground = GroundBelow(from + Vec2{ahead, AntiTunnelOriginUp}, reach);
            if (!ground || ground->distance <= RayInsideColliderThreshold) continue;
            const float groundY = ground->point.y - (_feet.y - y);
            if (groundY <= nextY) continue;
            velocity = 0;
            nextY = groundY;
        }
    }
    _context.SetPendingPositionY(nextY);
}

void PlayerMovementHandler::SnapToGround() {
    if (!_context.GroundCheck) return;
    float y = _context.NextPosition().y;
    Vec2 below{_feet.x + _context.NextPosition().x - _context.Rigidbody->Position().x, _feet.y};   // where it is about to be

    auto ground = GroundAt(below, GroundSnapOriginUp, GroundSnapDistance);
    bool buried = ground && IsInside(*ground);
    if (!ground || buried) ground = SurfaceOver(below);
    if (!ground) return;
    float change = ground->point.y - _feet.y;
    _context.SetPendingPositionY(y + (buried ? std::max(change, 0.f) : Clamp(change, -MaxSnapStep, MaxSnapStep)));
}
