// A power-up that lies in the level.
#pragma once
#include "game/pickups/CollectableBase.h"

class PowerUpBaseSO;

class PowerUpPickup final : public CollectableBase {
public:
    Ref<PowerUpBaseSO> powerUp;

    void Awake() override;
    void Collect(GameObject* collector) override;
    void Describe(Fields& f);
private:
    Ref<SpriteRenderer> iconRenderer;                     // shows the power-up's icon
};
