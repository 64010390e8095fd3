// Chases the player once he is near. Its patrol is suspended meanwhile.
#pragma once
#include "game/enemies/EnemyPatrolBehavior.h"

class IChasing {
public:
    virtual ~IChasing() = default;
    virtual void SetChaseEnabled(bool enabled) = 0;
    virtual void SetChaseRange(float range) = 0;          // units
    virtual void SetChaseSpeed(float speed) = 0;          // units per second
};

class EnemyChaseBehavior final : public Component, public IChasing, public IHandlesOwnMovement, public IEnemyShootingPauseTarget {
public:
    void SetShootingPaused(bool paused) override;
    void SetChaseEnabled(bool enabled) override { _enabled = enabled; }
    void SetChaseRange(float range) override { _range = std::max(0.f, range); }
    void SetChaseSpeed(float speed) override { _speed = std::max(0.f, speed); }
    bool IsActivelyChasing() const { return _chasing; }
    Vec3 Heading() const;                                 // units per second towards the player, while it chases him

    bool Suspended = false;

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    const GameObject* Prey() const;                       // nullptr while there is none in range
    bool _enabled = false, _chasing = false, _shootingPaused = false;
    float _range = 5, _speed = 3.5f;
    Ref<EnemyPatrolBehavior> _patrol;
    Ref<IEnemyVisualView> _visualView;
    Ref<EnemyFacingState> _facing;
};
