// An orb that charges the pet. It is hidden from a player without one.
#pragma once
#include "engine/base/event.h"
#include "game/pickups/CollectableBase.h"

class PetChargePickup final : public CollectableBase {
public:
    static inline Event<PetChargePickup*, GameObject*, float> OnPetChargeCollected;   // passes the pickup, its collector, and the charge that the pet got

    void SetChargeAmount(float share) { chargeAmount = Clamp01(share); }
    float GetChargeAmount() const { return chargeAmount; }

    void Collect(GameObject* collector) override;
    void OnSpawn() override;
    void Describe(Fields& f);
private:
    float ApplyChargeToPet() const;

    float chargeAmount = 0.1f;                            // a share of a full charge
    bool usePercentage = true;                            // has no effect: it always is a share
    Ref<Template> collectParticlesPrefab;
    Ref<SpriteRenderer> glowSprite;
};
