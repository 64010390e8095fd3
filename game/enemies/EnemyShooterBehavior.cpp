#include "game/enemies/EnemyShooterBehavior.h"
#include "engine/base/time.h"
#include "game/core/Logger.h"

void EnemyShooterBehavior::Awake() {
    _shooter = GetComponent<ObjectShooter>();
    _visualView = GetComponentInChildren<IEnemyVisualView>(true);
    if (!_visualView) Logger::LogWarning("[EnemyShooterBehavior] '" + gameObject->name + "' has no IEnemyVisualView in children.", Tags::Debug);
    if (_shooter) _shooter->OnShoot.Add(this, &EnemyShooterBehavior::HandleShot);
    ApplyEnabled();
}

void EnemyShooterBehavior::ApplyEnabled() {
    if (!_shooter) return;
    const bool always = _facingMode == ShootingFacingMode::Always;
    if (!always && !_facing) _facing = GetComponentInParent<IFacingProvider>();
    const bool allowed = always || !_facing || _facing->IsFacingRight() == (_facingMode == ShootingFacingMode::OnlyWhenFacingRight);
    _shooter->ShootingEnabled = _shootingEnabled && allowed;
}

void EnemyShooterBehavior::Update() {
    if (_facingMode != ShootingFacingMode::Always) ApplyEnabled();   // others may switch the shooter off
    if (_pauseLeft <= 0) return;
    _pauseLeft -= Time::deltaTime;
    if (_pauseLeft <= 0) PauseMovement(false);
}

void EnemyShooterBehavior::HandleShot() {
    if (_pauseDuration > 0) PauseMovement(true);
    if (_visualView) _visualView->PlayShoot();
}

void EnemyShooterBehavior::PauseMovement(bool paused) {
    _pauseLeft = paused ? _pauseDuration : 0;
    ForEachInChildren<IEnemyShootingPauseTarget>(*gameObject, [paused](auto& mover) { mover.SetShootingPaused(paused); }, true);
}

void EnemyShooterBehavior::Describe(Fields& f) { SHOW(_shootingEnabled, _facingMode, _pauseDuration, _pauseLeft); }
COMPONENT(EnemyShooterBehavior)
