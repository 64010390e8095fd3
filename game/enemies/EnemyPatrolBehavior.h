// Walks from point to point, and from the last to the first again.
#pragma once
#include "game/core/IPoolable.h"
#include "game/enemies/EnemyShooterBehavior.h"
#include "game/level/ObjectMover.h"
#include "game/level/SpawnOverrides.h"

class EnemyPatrolBehavior final : public Component, public IPatrolling, public IHandlesOwnMovement, public IEnemyShootingPauseTarget, public IPoolable {
public:
    void SetShootingPaused(bool paused) override;
    void SetPatrolPoints(const std::vector<Vec3>& points) override;
    void SetPatrolSpeed(float speed) override { _speed = std::max(0.f, speed); }
    void SetPatrolStartIndex(int startIndex) override;
    float Speed() const { return _speed; }
    bool HasPath() const { return !_runtimePoints.empty(); }
    const std::vector<Vec3>& Points() const { return _runtimePoints; }   // relative to its parent
    Vec3 Heading() const;                                 // units per second towards its next point

    bool Suspended = false;                               // another component that moves the enemy sets this

    std::vector<Vec3> path;                               // the points are relative to the enemy's place. Only used if no objects are set as points
    float waypointReachDistance = 0.05f;

    void Awake() override;
    void OnSpawn() override;
    void Update() override;
    void Describe(Fields& f);
private:
    void FaceTarget();
    void Show(bool moving) { if (_visualView) _visualView->SetMoving(moving); }
    bool _shootingPaused = false;
    float _speed = 2;
    int _currentTarget = 0;
    std::vector<Vec3> _runtimePoints;
    Ref<IEnemyVisualView> _visualView;
    Ref<EnemyFacingState> _facing;
};
