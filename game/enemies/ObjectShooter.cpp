#include "game/enemies/ObjectShooter.h"
#include "engine/base/time.h"
#include "engine/physics/body.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/ViewEdges.h"
#include "game/core/calls.h"
#include "game/enemies/Projectile.h"

void ObjectShooter::Awake() { if (!shootPoint) shootPoint = gameObject; }

void ObjectShooter::Complain(const std::string& what) const { Logger::LogError("[ObjectShooter] '" + gameObject->name + "' " + what, Tags::Debug); }

void ObjectShooter::Initialize(const ObjectShooting& data) {
    if (!data.Projectile().projectilePrefab) return Complain("has shooting data without a projectile.");
    _data = data;
    _isActive = true;
    _missingTargetLogged = _invalidDirectionLogged = false;
    ResetTimer();
}

void ObjectShooter::SetConfig(ShootingConfigSO* newConfig) {
    if (!newConfig) return Complain("received null ShootingConfigSO.");
    ObjectShooting data;
    data.preset = newConfig;
    data.projectilePrefab = projectilePrefabOverride;
    data.overrideProjectile = bool(projectilePrefabOverride);
    Initialize(data);
}

void ObjectShooter::SetTarget(GameObject* target) {
    if (!target) return Complain("received null explicit target.");
    _explicitTarget = target;
    _missingTargetLogged = false;
}

void ObjectShooter::ResetTimer() {
    _timer = 0;
    _nextTime = _data.Timing().initialDelay;
    _isDelayed = _nextTime > 0;
}

void ObjectShooter::OnDisable() {
    _isActive = false;
    _timer = 0;
}

void ObjectShooter::Update() {
    if (!_isActive || !ShootingEnabled) return;
    _timer += Time::deltaTime;
    if (_timer < _nextTime) return;
    if (std::exchange(_isDelayed, false)) _timer = _nextTime = 0;   // the first shot comes with the next frame
    else if (!IsPlayerTooNear()) ForceShoot();
}

bool ObjectShooter::IsPlayerTooNear() const {
    IRun* run = IRun::Current();
    auto* player = run ? run->GetPlayer() : nullptr;
    return player && std::abs(player->SceneObject()->Position().x - gameObject->Position().x) < _data.Timing().nearestTarget;
}

void ObjectShooter::ForceShoot() {
    if (!_isActive) return Complain("cannot force shoot before initialization.");
    _timer = 0;
    _nextTime = _data.Timing().shootInterval;
    Shoot();
}

Vec2 ObjectShooter::Rotate(Vec2 v, float degrees) {
    float c = std::cos(degrees * DegToRad), s = std::sin(degrees * DegToRad);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

Vec3 ObjectShooter::Muzzle() const { return shootPoint->ToWorld(_data.Projectile().shootOffset); }

Vec2 ObjectShooter::Direction() {
    const ShootingValues& aim = _data.Targeting();
    Vec2 from = Muzzle().xy();
    if (aim.targetPlayer) {
        IRun* run = IRun::Current();
        const GameObject* target = _explicitTarget ? _explicitTarget.get() : run && run->GetPlayer() ? run->GetPlayer()->SceneObject() : nullptr;
        if (!target && !std::exchange(_missingTargetLogged, true)) Complain("targets player but no target was provided.");
        if (!target) return {};
        _missingTargetLogged = false;
        Vec2 place = target->Position().xy();
        const float speed = _data.Projectile().projectileSpeed;
        if (auto body = target->GetComponent<Body>(); body && speed > 0) place += body->velocity * (aim.leadTarget * Length(place - from) / speed);
        return Normalized(place - from);
    }
    if (useShootPointForwardWhenNotTargeting) return Normalized((shootPoint->ToWorld({1, 0}) - shootPoint->Position()).xy());
    float side = shootPoint->WorldScale().x < 0 ? -1.f : 1.f;   // a mirrored enemy shoots the other way
    return Normalized(Vec2{aim.fixedDirection.x * side, aim.fixedDirection.y});
}

void ObjectShooter::Shoot() {
    if (!shootPoint) return Complain("has no shootPoint assigned.");
    Vec2 direction = Direction();
    bool valid = Length(direction) > 0;
    if (!std::exchange(_invalidDirectionLogged, !valid) && !valid) Complain("resolved invalid shoot direction.");
    if (!valid) return;
    const Camera* view = RunCamera();
    if (!view || view->Sees({Muzzle(), Muzzle()})) PlaySfx(_data.ShootSfx());   // many shoot long before they come into view
    PlayEffect(_data.MuzzleVfx(), Muzzle(), _data.MuzzleVfxDuration());

    const ShootingValues& shot = _data.Projectile();
    int count = shot.pattern == ProjectilePattern::Spread ? std::max(1, shot.projectilesPerShot) : 1;
    for (int i = 0; i < count; i++) {
        if (count == 1) SpawnProjectile(direction);
        else if (shot.spreadAngle >= 360) SpawnProjectile(Rotate({1, 0}, 360.f / float(count) * float(i)));
        else SpawnProjectile(Rotate(direction, shot.spreadAngle * (float(i) / float(count - 1) - 0.5f)));
    }
    OnShoot();
}

void ObjectShooter::SpawnProjectile(Vec2 direction) {
    const ShootingValues& shot = _data.Projectile();
    GameObject* object = SpawnPooled(shot.projectilePrefab.get(), Muzzle());
    OnProjectileSpawned(object);
    if (auto projectile = object->GetComponent<Projectile>()) projectile->Launch(direction, shot);
    else if (auto body = object->GetComponent<Body>()) {
        body->velocity = direction * shot.projectileSpeed;
        object->SetRotation(Quat::Angle(AngleOf(direction)));
    } else Complain("shoots '" + object->name + "', which can't fly.");
}

void ObjectShooter::Describe(Fields& f) {
    FIELDS(projectilePrefabOverride, shootPoint, useShootPointForwardWhenNotTargeting);
    SHOW(_timer, _isActive, ShootingEnabled);
}
COMPONENT(ObjectShooter)
