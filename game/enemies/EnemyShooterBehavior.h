// Lets an enemy shoot only the way it looks, and stand still while it does.
#pragma once
#include "game/enemies/EnemyFacingState.h"
#include "game/enemies/IEnemyVisualView.h"
#include "game/enemies/ObjectShooter.h"
#include "game/level/SpawnOverrides.h"

ENUM(ShootingFacingMode, Always, OnlyWhenFacingLeft, OnlyWhenFacingRight)

class IEnemyShootingPauseTarget {                         // implemented by components that move the enemy
public:
    virtual ~IEnemyShootingPauseTarget() = default;
    virtual void SetShootingPaused(bool paused) = 0;
};

class EnemyShooterBehavior final : public Component, public IConfigurableShooter, public IHandlesOwnShooting {
public:
    ObjectShooter* Shooter() const { return GetComponent<ObjectShooter>(); }   // ConfiguredEnemy asks before this component's Awake
    void SetShootingPreset(ShootingConfigSO* preset) override { if (_shooter) _shooter->SetConfig(preset); }
    void SetShootingEnabled(bool enabled) override { _shootingEnabled = enabled; ApplyEnabled(); }
    void SetFacingShootMode(ShootingFacingMode mode) { _facingMode = mode; ApplyEnabled(); }
    void SetStopMovementOnShoot(bool enabled, float duration) { _pauseDuration = enabled ? std::max(0.f, duration) : 0; }

    void Awake() override;
    void Update() override;
    void OnDisable() override { PauseMovement(false); }
    void Describe(Fields& f);
private:
    void ApplyEnabled();
    void HandleShot();
    void PauseMovement(bool paused);
    Ref<ObjectShooter> _shooter;
    Ref<IEnemyVisualView> _visualView;
    Ref<IFacingProvider> _facing;
    bool _shootingEnabled = true;
    ShootingFacingMode _facingMode = ShootingFacingMode::Always;
    float _pauseDuration = 0, _pauseLeft = 0;             // seconds
};
