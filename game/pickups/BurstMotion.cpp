#include "game/pickups/BurstMotion.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/physics/physics.h"
#include "game/core/PoolExtensions.h"
#include "game/core/ViewEdges.h"
#include "game/level/ScrollService.h"
#include "game/pickups/CollectableBase.h"
#include "game/player/PlayerPowerUpHandler.h"

namespace {
constexpr float GroundMargin = 0.01f;                     // it lies this far above the ground
constexpr float GroundFriction = 0.95f, SlowOnGround = 0.1f, SlowSpinFactor = 0.5f;   // per frame, once it has settled
constexpr float MagnetSpinFactor = 0.85f;                 // per frame
constexpr float LeftEdgeWithoutCamera = -20;

float ScreenLeftX() {
    const Camera* camera = RunCamera();
    return camera ? ViewLeftEdge(*camera) : LeftEdgeWithoutCamera;
}
}

// ---- starting and ending ----

void BurstMotion::Init(BurstMotionConfigSO* config, Vec2 velocity, float spin, std::optional<float> overrideLife) {
    static auto* defaults = Assets::Create<BurstMotionConfigSO>("BurstMotionDefaults");
    _config = config ? config : defaults;
    _magnetForce = _config->magnetForce;
    _lifeTime = overrideLife.value_or(0) > 0 ? *overrideLife : _config->lifeTime;
    EndFlight();
    _velocity = velocity;
    _angularVel = spin;
    _alive = _scaleTimer = 0;
    StartFromHere();
    if (_config->animateScale && _config->scaleAnimDuration > 0) {
        float scale = gameObject->LocalScale().x;
        _targetScale = scale > 0 ? scale : 1;
        gameObject->SetLocalScale(Vec3{1, 1, 1} * _config->startScale);
    }
    RestoreColor();
    _active = true;
    SetEnabled(true);
}

void BurstMotion::StartFromHere() {
    _initialX = gameObject->Position().x + ScrolledDistance() * _config->parallaxMultiplier;
    _localOffsetX = 0;
}

void BurstMotion::EndFlight() {
    _active = _isGrounded = false;
    _magnetTarget = nullptr;
}

void BurstMotion::Stop() {
    EndFlight();
    _velocity = {};
    _angularVel = 0;
}

void BurstMotion::Despawn() {
    EndFlight();
    RestoreColor();
    if (_collectable) _collectable->ReturnToPool();
    else if (!ReturnPooled(nullptr, gameObject)) gameObject->SetActive(false);
}

bool BurstMotion::CanBeCollected() const { return !_active || (_config->collectableDuringBurst && _alive >= _config->collectDelay); }

void BurstMotion::RestoreColor() { if (_spriteRenderer) _spriteRenderer->color = _initialColor; }

// ---- the flight ----

void BurstMotion::Update() {
    if (!_active) return;
    float dt = Time::deltaTime;
    _alive += dt;
    Grow(dt);
    if (EndsLife()) return Despawn();
    if (_magnetTarget) FollowMagnet(dt); else Fly(dt);
    bool rests = _isGrounded && Dot(_velocity, _velocity) <= 0.01f;
    if (!_active || rests) return;
    gameObject->SetLocalRotation(gameObject->LocalRotation() * Quat::Angle(_angularVel * dt));
    _angularVel *= std::pow(_config->angularDamping, dt);
}

void BurstMotion::Grow(float dt) {                        // overshoots a little
    if (!_config->animateScale || _scaleTimer >= _config->scaleAnimDuration) return;
    _scaleTimer += dt;
    float t = Clamp01(_scaleTimer / _config->scaleAnimDuration) - 1;
    float eased = 1 + 2.70158f * t * t * t + 1.70158f * t * t;
    gameObject->SetLocalScale(Vec3{1, 1, 1} * Lerp(_config->startScale, _targetScale, eased));
}

bool BurstMotion::EndsLife() {
    if (_lifeTime <= 0) return false;
    float remaining = _lifeTime - _alive;
    if (remaining <= _config->fadeOutDuration && _spriteRenderer)
        _spriteRenderer->color.a = _initialColor.a * Clamp01(remaining / _config->fadeOutDuration);
    return remaining <= 0;
}

void BurstMotion::Fly(float dt) {
    if (!_isGrounded) _velocity.y += _config->gravity * dt;
    _velocity *= std::exp(-_config->linearDamping * dt);
    Vec3 place = gameObject->Position();
    if (_config->useWorldScrolling) {
        _localOffsetX += _velocity.x * dt;
        place.x = float(_initialX + _localOffsetX - ScrolledDistance() * _config->parallaxMultiplier);
    } else place.x += _velocity.x * dt;
    place.y += _velocity.y * dt;
    if (_config->enableBounce && _velocity.y < 0) Bounce(place, dt); else _isGrounded = false;
    gameObject->SetPosition(place);
    if (_config->useWorldScrolling && place.x < ScreenLeftX() - _config->offScreenDespawnMargin) Despawn();
}

void BurstMotion::Bounce(Vec3& place, float dt) {
    Vec2 from{place.x, gameObject->Position().y + _config->raycastOriginOffsetY};
    auto hit = Raycast(from, {0, -1}, _config->raycastDistance + std::abs(_velocity.y * dt), _config->bounceLayers);
    if (!hit) { _isGrounded = false; return; }
    float ground = hit->point.y + GroundMargin;
    if (place.y > ground) return;
    place.y = ground;
    _isGrounded = std::abs(_velocity.y) <= _config->minBounceVelocity;
    if (_isGrounded) {
        _velocity = {_velocity.x * GroundFriction, 0};
        if (std::abs(_velocity.x) < SlowOnGround) _angularVel *= SlowSpinFactor;
    } else {
        _velocity = {_velocity.x * _config->horizontalDampingOnBounce, -_velocity.y * _config->bounciness};
        _angularVel += Random::Range(-_config->bounceSpinRange, _config->bounceSpinRange);
    }
}

// ---- the magnet ----

void BurstMotion::StartMagnet(GameObject* target, float force) {
    if (!_config || !_config->magnetEnabled || !target) return;
    _magnetTarget = target;
    _isGrounded = false;
    if (force > 0) _magnetForce = force;
    _velocity = {};
    _angularVel = 0;
}

void BurstMotion::StopMagnet() { _magnetTarget = nullptr; }

void BurstMotion::FollowMagnet(float dt) {
    Vec3 place = gameObject->Position().xy(), target = _magnetTarget->Position().xy();
    float near = Clamp01(1 - Length(target - place) / _config->magnetAccelerationDistance);
    gameObject->SetPosition(MoveTowards(place, target, _magnetForce * (1 + 2 * near) * dt));
    StartFromHere();                                      // when the magnet ends, it falls where it is
    _angularVel *= MagnetSpinFactor;
}

// ---- life ----

void BurstMotion::Awake() {
    _spriteRenderer = GetComponentInChildren<SpriteRenderer>(true);
    _collectable = GetComponent<CollectableBase>();
    if (_spriteRenderer) _initialColor = _spriteRenderer->color;
    PlayerPowerUpHandler::OnGlobalMagnetDisabled.Add(this, &BurstMotion::StopMagnet);
}

void BurstMotion::Describe(Fields& f) { SHOW(_active, _velocity, _alive); }
COMPONENT(BurstMotion)

void BurstMotionConfigSO::Describe(Fields& f) {
    FIELDS(gravity, linearDamping, angularDamping, useWorldScrolling, parallaxMultiplier,
           enableBounce, bounceLayers, bounciness, minBounceVelocity, horizontalDampingOnBounce, bounceSpinRange, raycastDistance, raycastOriginOffsetY,
           magnetEnabled, magnetForce, magnetMaxSpeed, magnetAccelerationDistance, animateScale, startScale, scaleAnimDuration, lifeTime, fadeOutDuration,
           offScreenDespawnMargin, collectableDuringBurst, collectDelay);
}
ASSET(BurstMotionConfigSO)
