#include "game/pickups/CurrencyPickup.h"

void CurrencyPickup::OnSpawn() {
    CollectableBase::OnSpawn();
    if (auto* coin = dynamic_cast<CoinTypeSO*>(currencyType.get())) OnCoinSpawned(coin->amount);
}

void CurrencyPickup::Collect(GameObject* collector) {
    if (!CanCollect(collector)) return;
    if (currencyType) OnCurrencyCollected(this, collector);
    CollectableBase::Collect(collector);
}

void CurrencyPickup::Describe(Fields& f) {
    CollectableBase::Describe(f);
    FIELDS(currencyType);
}
COMPONENT(CurrencyPickup)
