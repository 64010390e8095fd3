#include "game/level/Doorway.h"
#include "engine/scene/assets.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"

void Doorway::OnTriggerEnter(Collider& other) {
    IPlayerController* player = TouchingController(other);
    if (!player || (onlyUnhurt && player->IsInvincible())) return;
    PlayEffect(effect.get(), gameObject->Position());
    PlaySfx(sound.get());
}

void Doorway::Describe(Fields& f) { FIELDS(effect, sound, onlyUnhurt); }
COMPONENT(Doorway)
