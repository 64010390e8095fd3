#include "game/hazards/ObstacleBase.h"
#include "engine/physics/collider.h"
#include "game/core/IPlayerController.h"
#include "game/core/contact.h"

void ObstacleBase::ConfigureColliders() {
    ForEachInChildren<Collider>(*gameObject, [this](Collider& c) {
        c.isTrigger = true;
        c.gameObject->GetOrAddComponent<ObstacleTriggerRelay>()->Initialize(this);
    }, true);
}

void ObstacleBase::HandleTriggerEnter2D(Collider& collider) {
    if (!Enabled() || !CanProcessTrigger(collider) || !collider.Alive()) return;
    if (GameObject* player = TouchingPlayer(collider)) OnPlayerHit(player);
}

IPlayerController* ObstacleBase::ControllerOf(GameObject* player) { return player->GetComponent<IPlayerController>(); }

void ObstacleTriggerRelay::Awake() { if (!owner) owner = GetComponentInParent<ObstacleBase>(); }
void ObstacleTriggerRelay::OnTriggerEnter(Collider& other) { if (owner) owner->HandleTriggerEnter2D(other); }
void ObstacleTriggerRelay::Describe(Fields& f) { FIELDS(owner); }
COMPONENT(ObstacleTriggerRelay)
