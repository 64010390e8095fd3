#include "game/enemies/EnemyPatrolBehavior.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "game/core/Logger.h"

static constexpr float LeastStep = 0.001f;                // units in a frame that count as walking

void EnemyPatrolBehavior::Awake() {
    _visualView = GetComponentInChildren<IEnemyVisualView>(true);
    if (!_visualView) Logger::LogWarning("[EnemyPatrolBehavior] '" + gameObject->name + "' has no IEnemyVisualView in children.", Tags::Debug);
    _facing = gameObject->GetOrAddComponent<EnemyFacingState>();
}

void EnemyPatrolBehavior::SetPatrolPoints(const std::vector<Vec3>& points) {
    _runtimePoints = points;
    SetPatrolStartIndex(0);
}

void EnemyPatrolBehavior::SetPatrolStartIndex(int startIndex) {
    const bool isTooHigh = HasPath() && startIndex >= int(_runtimePoints.size());   // without a path, that is only known in Update
    _currentTarget = startIndex < 0 || isTooHigh ? 0 : startIndex;
    FaceTarget();
}

// A reused enemy may stand elsewhere.
void EnemyPatrolBehavior::OnSpawn() {
    _runtimePoints.clear();
    _currentTarget = 0;
}

void EnemyPatrolBehavior::SetShootingPaused(bool paused) {
    _shootingPaused = paused;
    if (paused) Show(false);
}

void EnemyPatrolBehavior::FaceTarget() {
    if (HasPath()) _facing->SetFacingFromDirection((_runtimePoints[size_t(_currentTarget)] - gameObject->LocalPosition()).xy());
}

Vec3 EnemyPatrolBehavior::Heading() const {
    if (!HasPath() || Suspended) return {};
    return Normalized(_runtimePoints[size_t(_currentTarget)] - gameObject->LocalPosition()) * _speed;
}

void EnemyPatrolBehavior::Update() {
    if (!HasPath() && !path.empty()) {                    // its position isn't final before the first Update
        _runtimePoints = path;
        for (Vec3& point : _runtimePoints) point += gameObject->LocalPosition();
        SetPatrolStartIndex(_currentTarget);
    }
    if (Suspended || _shootingPaused) return;                                // the component that suspended it also controls the view
    if (!HasPath() || _speed <= 0) return Show(false);
    FaceTarget();
    Vec3 from = gameObject->LocalPosition(), target = _runtimePoints[size_t(_currentTarget)];
    Vec3 place = MoveTowards(from, target, _speed * Time::deltaTime);
    gameObject->SetLocalPosition(place);
    Show(Length(place - from) > LeastStep);
    if (Length(target - place) >= waypointReachDistance) return;
    _currentTarget = (_currentTarget + 1) % int(_runtimePoints.size());
    FaceTarget();
}

void EnemyPatrolBehavior::Describe(Fields& f) {
    FIELDS(path, waypointReachDistance);
    SHOW(_speed, _currentTarget, Suspended);
}
COMPONENT(EnemyPatrolBehavior)
