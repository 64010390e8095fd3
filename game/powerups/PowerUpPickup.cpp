#include "game/powerups/PowerUpPickup.h"
#include "game/core/IRun.h"
#include "game/powerups/PowerUpManager.h"

COMPONENT(PowerUpPickup)
void PowerUpPickup::Describe(Fields& f) {
    CollectableBase::Describe(f);
    FIELDS(powerUp, iconRenderer);
}

void PowerUpPickup::Awake() {
    CollectableBase::Awake();
    if (iconRenderer && powerUp && powerUp->icon) iconRenderer->sprite = powerUp->icon;
}

void PowerUpPickup::Collect(GameObject* collector) {
    if (!CanCollect(collector)) return;
    CollectableBase::Collect(collector);
    if (auto* run = IRun::Current(); powerUp && run) run->PowerUps().CollectPowerUp(powerUp.get());
}
