// An enemy whose looks and speeds come from an asset that all enemies of its kind share. A spawn point's own settings are applied
// after it was spawned.
#pragma once
#include "engine/scene/assets.h"
#include "game/enemies/EnemyBase.h"

class EnemyAnimationConfigSO;
class EnemyChaseBehavior;
class EnemyPatrolBehavior;
class EnemyShooterBehavior;
class ShootingConfigSO;
class SpriteRenderer;

class EnemyConfigSO final : public Asset {
public:
    Ref<ShootingConfigSO> shootingPreset;
    bool shootingEnabled = true, onlyShootWhenFacingLeft = false;
    bool stopMovementOnShoot = false;
    float stopMovementOnShootDuration = 0.25f;            // seconds
    float patrolSpeed = 2;                                // units per second
    bool chaseEnabled = false;
    float chaseRange = 5, chaseSpeed = 3.5f;              // units, and units per second
    float scaleMultiplier = 1;
    Color tint;                                           // the colour of its sprite, if it has one
    Ref<EnemyAnimationConfigSO> animationConfig;
    void OnValidate() override;
    void Describe(Fields& f);
};

class ConfiguredEnemy : public EnemyBase {
public:
    Ref<EnemyConfigSO> config;

    void Awake() override;
    void OnSpawn() override;
    void ResetState() override;
    void Describe(Fields& f);
protected:
    virtual void ApplyConfig();
    void OnDeath(KillSource source) override;
private:
    void Suspend(bool suspended);
    void Complain(const std::string& what) const;
    Ref<EnemyPatrolBehavior> _patrol;
    Ref<EnemyChaseBehavior> _chase;
    Ref<EnemyShooterBehavior> _shooter;
    Ref<SpriteRenderer> _sprite;
    Vec3 _baseScale;
};
