#include "game/platforms/TeleportPad.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"

void TeleportPad::OnTriggerEnter(Collider& other) {
    if (!targetTag.empty() && other.gameObject->tag != targetTag) return;
    Body* body = other.AttachedBody();
    Teleport(body ? body->gameObject : other.gameObject);
}

void TeleportPad::Teleport(GameObject* target) {
    GameObject* destination = explicitDestination ? explicitDestination.get() : linkedTarget ? linkedTarget.get() : gameObject;
    Vec3 place = destination->Position() + Vec3(destinationOffset);
    PlayEffect(effect.get(), target->Position());
    PlayEffect(effect.get(), place);
    PlaySfx(sound.get());
    auto player = target->GetComponent<IPlayerController>();
    auto body = target->GetComponent<Body>();
    if (IRun* run = IRun::Current(); run && player) run->TeleportPlayer(place);   // with his pet
    else if (body) body->SetPosition(place.xy());
    else target->SetPosition(place);
    if (body) body->velocity = {};
    if (player) player->Throw({});                        // ends his jump or fall
}

COMPONENT(TeleportPad)
void TeleportPad::Describe(Fields& f) { FIELDS(explicitDestination, linkedTarget, targetTag, destinationOffset, sound, effect); }
