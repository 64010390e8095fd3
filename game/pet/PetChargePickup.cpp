#include "game/pet/PetChargePickup.h"
#include "engine/draw/sprite.h"
#include "game/core/VfxSpawner.h"
#include "game/pet/PetController.h"
#include "game/profile/PlayerManager.h"

COMPONENT(PetChargePickup)
void PetChargePickup::Describe(Fields& f) {
    CollectableBase::Describe(f);
    FIELDS(chargeAmount, usePercentage, collectParticlesPrefab, glowSprite);
}

void PetChargePickup::OnSpawn() {
    CollectableBase::OnSpawn();
    const bool wanted = !PlayerManager::Instance || PlayerManager::Instance->RunsWithPet();
    for (SpriteRenderer* sprite : {Face(), glowSprite.get()}) if (sprite) sprite->SetEnabled(wanted);
    if (auto collider = GetComponent<Collider>()) collider->SetEnabled(wanted);        // not the object: the road activates it in any case
}

void PetChargePickup::Collect(GameObject* collector) {
    if (!CanCollect(collector)) return;
    if (glowSprite) glowSprite->SetEnabled(false);
    OnPetChargeCollected(this, collector, ApplyChargeToPet());
    PlayEffect(collectParticlesPrefab.get(), gameObject->Position());
    CollectableBase::Collect(collector);
}

float PetChargePickup::ApplyChargeToPet() const {
    if (!PetController::Instance) return 0;
    PetController::Instance->AddChargeNormalized(chargeAmount);
    return chargeAmount;
}
