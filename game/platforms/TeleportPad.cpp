#include "game/platforms/TeleportPad.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/worldfx/TeleportVFXController.h"

void TeleportPad::OnTriggerEnter(Collider& other) {
    if (!targetTag.empty() && other.gameObject->tag != targetTag) return;
    GameObject* root = other.gameObject;
    while (root->Parent()) root = root->Parent();
    Teleport(root);
}

void TeleportPad::Teleport(GameObject* target) {
    GameObject* destination = explicitDestination ? explicitDestination.get() : linkedTarget ? linkedTarget.get() : gameObject;
    Vec3 place = destination->Position() + Vec3(destinationOffset);
    PlayEffect(effect.get(), target->Position());
    PlayEffect(effect.get(), place);
    PlaySfx(sound.get());
    if (auto figure = target->GetComponentInChildren<TeleportVFXController>()) figure->TeleportTo(place);
    auto body = target->GetComponent<Body>();
    if (!body) return target->SetPosition(place);
    body->SetPosition(place.xy());
    body->velocity = {};
    if (auto player = target->GetComponent<IPlayerController>()) player->Throw({});   // ends his jump or fall
}

COMPONENT(TeleportPad)
void TeleportPad::Describe(Fields& f) { FIELDS(explicitDestination, linkedTarget, targetTag, destinationOffset, sound, effect); }
