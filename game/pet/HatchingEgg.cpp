#include "game/pet/HatchingEgg.h"
#include "engine/skeleton/player.h"
#include "engine/text/worldtext.h"
#include "game/core/IRun.h"
#include "game/core/Pulse.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/pet/PetView.h"
#include "game/profile/PetVisualsSO.h"

static constexpr float NamePop = 0.12f;                   // seconds each way

COMPONENT(HatchingEgg)
void HatchingEgg::Describe(Fields& f) { FIELDS(figure, petName, hatchEffect, hatchSound, shakeDuration, nameDuration); }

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
    while (IRun::Current() && !IRun::Current()->AllowsPlayerInput()) co_await NextFrame();   // until then all eyes are on the countdown
    co_await Seconds{shakeDuration};
    Ref<TrackEntry> breaking = figure->state.Play(0, look->hatchAnimation);
    PlaySfx(hatchSound.get());
    PlayEffect(hatchEffect.get(), gameObject->Position());
    pet->gameObject->SetActive(true);
    pet->PlayJump();
    if (petName) {
        petName->text = pet->Pet()->petName;
        petName->gameObject->SetActive(true);
        StartRoutine(Pulse(petName->gameObject, {1, 1, 1}, {1.4f, 1.4f, 1}, NamePop));
    }
    const double nameUntil = Time::time + nameDuration;
    while (breaking && !breaking->IsComplete()) co_await NextFrame();
    pet->PlayRun();
    while (Time::time < nameUntil) co_await NextFrame();
    Destroy(gameObject);
}
