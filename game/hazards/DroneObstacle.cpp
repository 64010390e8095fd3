#include "game/hazards/DroneObstacle.h"
#include "engine/base/time.h"
#include "engine/physics/body.h"
#include "engine/scene/assets.h"
#include "game/core/IPlayerController.h"
#include "game/enemies/Projectile.h"
#include "game/modifiers/GameplayModifierManager.h"

namespace {
constexpr float ArrivedAt = 0.05f;                        // world units from a patrol point
constexpr float BulletSpeed = 8;
constexpr float LeaningSpeed = 120;                       // degrees per second
}

// A reused drone begins its round anew.
void DroneObstacle::OnEnable() {
    _currentTarget = 0;
    _leaning = _shootTimer = 0;
}

void DroneObstacle::Update() {
    float deltaTime = Time::deltaTime * GameplayModifierManager::Multiplier(GameplayModifierType::EnemySpeedMultiplier);
    Patrol(deltaTime);
    LeanForward(deltaTime);
    ShootAtPlayer(deltaTime);
}

Vec3 DroneObstacle::Heading() const {
    if (patrolPoints.empty()) return {};
    return Normalized(patrolPoints[size_t(_currentTarget)]->Position() - gameObject->Position()) * speed;
}

void DroneObstacle::Patrol(float deltaTime) {
    if (patrolPoints.empty()) return;
    Vec3 target = patrolPoints[size_t(_currentTarget)]->Position(), place = MoveTowards(gameObject->Position(), target, speed * deltaTime);
    gameObject->SetPosition(place);
    if (Length(target - place) < ArrivedAt) _currentTarget = (_currentTarget + 1) % int(patrolPoints.size());
}

void DroneObstacle::LeanForward(float deltaTime) {
    if (!face || lean == 0) return;
    _leaning = MoveTowards(_leaning, Heading().x > 0 ? lean : -lean, LeaningSpeed * deltaTime);
    face->SetLocalRotation(Quat::Angle(-_leaning));
}

void DroneObstacle::ShootAtPlayer(float deltaTime) {
    _shootTimer += deltaTime;
    if (_shootTimer < shootInterval) return;
    _shootTimer = 0;
    GameObject* player = FindWithTag("Player");
    if (!player || !bulletPrefab || !shootPoint) return;
    GameObject* bullet = Instantiate(bulletPrefab.get(), shootPoint->Position());
    const Vec2 velocity = Normalized((player->Position() - shootPoint->Position()).xy()) * BulletSpeed;
    if (auto shot = bullet->GetComponent<Projectile>()) shot->Launch(velocity);
    else if (auto body = bullet->GetComponent<Body>()) body->velocity = velocity;
}

void DroneObstacle::OnPlayerHit(GameObject* player) { if (auto* p = ControllerOf(player)) p->OnHit("drone"); }

void DroneObstacle::Describe(Fields& f) {
    FIELDS(patrolPoints, speed, face, lean, shootInterval, bulletPrefab, shootPoint);
    SHOW(_currentTarget, _shootTimer);
}
COMPONENT(DroneObstacle)
