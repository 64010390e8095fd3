#include "game/powerups/PowerUpPickup.h"
#include "game/powerups/PowerUpManager.h"
#include "game/run/GameplayManager.h"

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
    if (powerUp && GameplayManager::Instance) GameplayManager::Instance->PowerUps().CollectPowerUp(powerUp.get());
}
