#include "game/enemies/ConfiguredEnemy.h"
#include "engine/draw/sprite.h"
#include "game/core/Logger.h"
#include "game/enemies/EnemyChaseBehavior.h"
#include "game/enemies/EnemySpineView.h"

static constexpr float SameScale = 0.0001f;

void ConfiguredEnemy::Awake() {
    EnemyBase::Awake();
    gameObject->GetOrAddComponent<EnemyFacingState>();
    _patrol = GetComponent<EnemyPatrolBehavior>();
    _chase = GetComponent<EnemyChaseBehavior>();
    _shooter = GetComponent<EnemyShooterBehavior>();
    _sprite = GetComponentInChildren<SpriteRenderer>();
    _baseScale = gameObject->LocalScale();
    ApplyConfig();
}

void ConfiguredEnemy::OnSpawn() {
    ResetState();
    ApplyConfig();
}
void ConfiguredEnemy::ResetState() {
    EnemyBase::ResetState();
    Suspend(false);
}
void ConfiguredEnemy::OnDeath(KillSource) { Suspend(true); }
void ConfiguredEnemy::Suspend(bool suspended) {
    if (_patrol) _patrol->Suspended = suspended;
    if (_chase) _chase->Suspended = suspended;
}

void ConfiguredEnemy::Complain(const std::string& what) const { Logger::LogWarning("[ConfiguredEnemy] '" + gameObject->name + "' has " + what, Tags::Debug); }

void ConfiguredEnemy::ApplyConfig() {
    if (!config) return Complain("no EnemyConfigSO assigned.");
    if (_patrol) _patrol->SetPatrolSpeed(config->patrolSpeed);
    if (_chase) {
        _chase->SetChaseEnabled(config->chaseEnabled);
        _chase->SetChaseRange(config->chaseRange);
        _chase->SetChaseSpeed(config->chaseSpeed);
    }
    if (_shooter) {
        if (!_shooter->Shooter()) return Complain("IConfigurableShooter without ObjectShooter.");
        if (!config->shootingPreset) return Complain("EnemyShooterBehavior but config '" + config->name + "' has no shooting preset.");
        _shooter->Shooter()->SetConfig(config->shootingPreset.get());
        _shooter->SetShootingEnabled(config->shootingEnabled);
        _shooter->SetFacingShootMode(config->onlyShootWhenFacingLeft ? ShootingFacingMode::OnlyWhenFacingLeft : ShootingFacingMode::Always);
        _shooter->SetStopMovementOnShoot(config->stopMovementOnShoot, config->stopMovementOnShootDuration);
    }
    if (std::abs(config->scaleMultiplier - 1) > SameScale) gameObject->SetLocalScale(_baseScale * config->scaleMultiplier);
    if (_sprite && !(config->tint == Color())) _sprite->color = config->tint;
    auto view = GetComponentInChildren<IEnemyAnimationConfigurable>(true);
    if (view) view->SetAnimationConfig(config->animationConfig.get());
    if (view && !config->animationConfig) Complain("animation-configurable view but config '" + config->name + "' has no animation config.");
}

void EnemyConfigSO::OnValidate() {
    if (!animationConfig) Logger::LogWarning("[EnemyConfigSO] '" + name + "' has no animation config assigned.", Tags::Debug);
}
void EnemyConfigSO::Describe(Fields& f) { FIELDS(shootingPreset, shootingEnabled, onlyShootWhenFacingLeft, stopMovementOnShoot, stopMovementOnShootDuration,
           patrolSpeed, chaseEnabled, chaseRange, chaseSpeed, scaleMultiplier, tint, animationConfig); }
void ConfiguredEnemy::Describe(Fields& f) {
    EnemyBase::Describe(f);
    FIELDS(config);
}
ASSET(EnemyConfigSO)
COMPONENT(ConfiguredEnemy)
