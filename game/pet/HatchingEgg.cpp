#include "game/pet/HatchingEgg.h"
#include "engine/skeleton/player.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/pet/PetView.h"
#include "game/profile/PetVisualsSO.h"

COMPONENT(HatchingEgg)
void HatchingEgg::Describe(Fields& f) { FIELDS(figure, hatchEffect, hatchSound, shakeDuration); }

void HatchingEgg::Hatch(const EggDefinitionSO& egg, PetView& pet) {
    EggVisualsSO* look = egg.LoadVisuals();
    if (!look || !look->skeletonData) return Destroy(gameObject);
    figure->data = look->skeletonData;
    figure->skins = look->spineSkinOverrides;
    figure->Rebuild();
    figure->state.Play(0, look->shakeAnimation, true);
    pet.gameObject->SetActive(false);
    StartRoutine(Open(look, &pet));
}

Routine HatchingEgg::Open(Ref<EggVisualsSO> look, Ref<PetView> pet) {
    co_await Seconds{shakeDuration};
    Ref<TrackEntry> breaking = figure->state.Play(0, look->hatchAnimation);
    PlaySfx(hatchSound.get());
    PlayEffect(hatchEffect.get(), gameObject->Position());
    pet->gameObject->SetActive(true);
    pet->PlayJump();
    while (breaking && !breaking->IsComplete()) co_await NextFrame();
    pet->PlayRun();
    Destroy(gameObject);
}
