#include "game/hazards/ObstacleBase.h"
#include "engine/draw/renderer.h"
#include "game/core/touch.h"
#include "game/player/IPlayerController.h"

void ObstacleBase::ConfigureColliders() {
    std::vector<Collider*> colliders;
    gameObject->GetComponentsInChildren(colliders, true);
    for (Collider* c : colliders) {
        c->isTrigger = true;
        c->gameObject->GetOrAddComponent<ObstacleTriggerRelay>()->Initialize(this);
    }
}

void ObstacleBase::HandleTriggerEnter2D(Collider& collider) {
    if (!Enabled() || !CanProcessTrigger(collider) || !collider.Alive()) return;
    if (GameObject* player = TouchingPlayer(collider)) OnPlayerHit(player);
}

template <class T> static void EnableAll(GameObject* top) {
    static std::vector<T*> all;
    all.clear();
    top->GetComponentsInChildren(all, true);
    for (T* part : all) part->SetEnabled(true);
}

void ObstacleBase::ResetState() {
    EnableAll<Renderer>(gameObject);
    EnableAll<Collider>(gameObject);
    SetEnabled(true);
}

IPlayerController* ObstacleBase::ControllerOf(GameObject* player) { return player->GetComponent<IPlayerController>(); }

void ObstacleTriggerRelay::Awake() { if (!owner) owner = GetComponentInParent<ObstacleBase>(); }
void ObstacleTriggerRelay::OnTriggerEnter(Collider& other) { if (owner) owner->HandleTriggerEnter2D(other); }
void ObstacleTriggerRelay::Describe(Fields& f) { FIELDS(owner); }
COMPONENT(ObstacleTriggerRelay)
