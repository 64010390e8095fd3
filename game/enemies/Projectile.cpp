#include "game/enemies/Projectile.h"
#include "engine/base/time.h"
#include "game/core/IRun.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/ViewEdges.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/level/ObjectShooting.h"
#include "game/level/ScrollService.h"

static constexpr float FadeTime = 0.2f;                   // seconds in which it shrinks before it ends, but at most a third of its lifetime

void Projectile::OnEnable() {
    _isDestroyed = false;
    _velocity = {};
    _flightTime = _homingDuration = 0;
    if (auto collider = GetComponent<Collider>()) collider->isTrigger = true;
}

void Projectile::Fly(Vec2 velocity) {
    _velocity = velocity;
    if (rotateToVelocity && Length(velocity) > 0.1f) gameObject->SetRotation(Quat::Angle(AngleOf(velocity)));
}

void Projectile::Launch(Vec2 velocity) {
    _homingDuration = 0;
    Fly(velocity);
}

void Projectile::Launch(Vec2 direction, const ShootingValues& shooting) {
    Launch(direction, shooting.projectileSpeed);
    _flightTime = 0;
    _homingStrength = shooting.homingStrength;
    if (shooting.pattern == ProjectilePattern::Homing) _homingDuration = shooting.homingDuration;
}

void Projectile::Update() {
    if (_isDestroyed) return;
    _flightTime += Time::deltaTime;
    if (_flightTime < _homingDuration) TurnAfterPlayer();
    gameObject->SetPosition(gameObject->Position() + _velocity * Time::deltaTime - Vec3{WorldStep(), 0});
    const float fade = std::min(FadeTime, lifetime / 3), left = lifetime - _flightTime;
    if (left > 0 && left < fade)                          // from its own size, so each frame takes its share of what is left
        gameObject->SetLocalScale(gameObject->LocalScale() * (left / std::min(left + Time::deltaTime, fade)));
    if ((lifetime > 0 && _flightTime >= lifetime) || (destroyOffscreen && IsOffscreen())) End();
}

void Projectile::TurnAfterPlayer() {
    IPlayerController* player = IRun::Current() ? IRun::Current()->GetPlayer() : nullptr;
    if (!player) return;
    Vec2 wanted = Normalized((player->SceneObject()->Position() - gameObject->Position()).xy()), now = Normalized(_velocity);
    Fly(Normalized(now + (wanted - now) * Clamp01(_homingStrength * Time::deltaTime)) * Length(_velocity));
}

bool Projectile::IsOffscreen() const {
    const Camera* camera = RunCamera();
    if (!camera) return false;
    Vec3 place = camera->WorldToViewport(gameObject->Position());
    float margin = offscreenPadding / 10;
    return std::min(place.x, place.y) < -margin || std::max(place.x, place.y) > 1 + margin;
}

void Projectile::OnTriggerEnter(Collider& other) {
    static const LayerMask ground{"Ground"};
    if (_isDestroyed) return;
    if (GameObject* player = TouchingPlayer(other)) OnHitPlayer(player);
    else if (destroyOnTerrainHit && (ground.bits >> other.gameObject->layer & 1)) OnHitTerrain(other.gameObject);
}

void Projectile::OnHitPlayer(GameObject* player) {
    if (auto controller = player->GetComponent<IPlayerController>(); controller && damage > 0) controller->OnHit("projectile");
    PlayHitEffects();
    if (destroyOnPlayerHit) End();
}

void Projectile::OnHitTerrain(GameObject*) {
    PlayHitEffects();
    End();
}

void Projectile::PlayHitEffects() {
    PlaySfx(hitSfx.get());
    PlayEffect(hitVfxPrefab.get(), gameObject->Position(), hitVfxDuration);
}

void Projectile::End() {
    if (!std::exchange(_isDestroyed, true)) DespawnPooled(gameObject);
}

void Projectile::Describe(Fields& f) {
    FIELDS(damage, destroyOnPlayerHit, destroyOnTerrainHit, lifetime, destroyOffscreen, offscreenPadding, hitSfx, hitVfxPrefab, hitVfxDuration, rotateToVelocity);
    SHOW(_velocity, _flightTime);
}
COMPONENT(Projectile)
