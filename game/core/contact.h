// Contacts with the player are recognised by the tag of the touching collider's object, or of its body's object.
#pragma once
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/core/IPlayerController.h"

inline GameObject* TouchingPlayer(const Collider& collider) {   // may be nullptr
    if (collider.gameObject->tag == "Player") return collider.gameObject;
    Body* body = collider.AttachedBody();
    return body && body->gameObject->tag == "Player" ? body->gameObject : nullptr;
}

inline IPlayerController* TouchingController(const Collider& collider) {   // may be nullptr
    GameObject* player = TouchingPlayer(collider);
    return player ? player->GetComponent<IPlayerController>() : nullptr;
}
// The player, if a portal may move him: not during the run-out at the end of a level.
inline IPlayerController* TouchingTraveller(const Collider& collider) {
    IPlayerController* player = TouchingController(collider);
    return player && !player->IsRunOutActive() ? player : nullptr;
}
