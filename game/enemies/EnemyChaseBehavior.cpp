#include "game/enemies/EnemyChaseBehavior.h"
#include "engine/base/time.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/modifiers/GameplayModifierManager.h"

void EnemyChaseBehavior::Awake() {
    _patrol = GetComponent<EnemyPatrolBehavior>();
    _visualView = GetComponentInChildren<IEnemyVisualView>(true);
    _facing = gameObject->GetOrAddComponent<EnemyFacingState>();
}

void EnemyChaseBehavior::SetShootingPaused(bool paused) {
    _shootingPaused = paused;
    if (paused && _chasing && _visualView) _visualView->SetMoving(false);
}

const GameObject* EnemyChaseBehavior::Prey() const {
    IRun* run = IRun::Current();
    if (!_enabled || Suspended || !run || !run->GetPlayer()) return nullptr;
    const GameObject* player = run->GetPlayer()->SceneObject();
    return Length((player->Position() - gameObject->Position()).xy()) <= _range ? player : nullptr;
}

Vec3 EnemyChaseBehavior::Heading() const {
    const GameObject* prey = Prey();
    if (!prey) return {};
    return Normalized(prey->Position() - gameObject->Position()) * _speed * GameplayModifierManager::Multiplier(GameplayModifierType::EnemySpeedMultiplier);
}

// Without a target, the patrol controls the view.
void EnemyChaseBehavior::Update() {
    if (_shootingPaused) return;
    _chasing = Prey();
    if (_patrol) _patrol->Suspended = _chasing;
    else if (!_chasing && _visualView) _visualView->SetMoving(false);
    if (!_chasing) return;
    Vec3 heading = Heading();
    gameObject->SetPosition(gameObject->Position() + heading * Time::deltaTime);
    if (_visualView) _visualView->SetMoving(true);
    _facing->SetFacingFromDirection(Normalized(heading).xy());
}

void EnemyChaseBehavior::Describe(Fields& f) { SHOW(_enabled, _chasing, _range, _speed, Suspended); }
COMPONENT(EnemyChaseBehavior)
