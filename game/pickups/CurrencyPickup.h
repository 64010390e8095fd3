// A coin, a gem or another currency lying in the level. The run turns what is taken into coins and gems.
#pragma once
#include "engine/base/event.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/pickups/CollectableBase.h"

class CurrencyPickup : public CollectableBase {
public:
    Ref<CurrencyTypeSO> currencyType;

    static inline Event<CurrencyPickup*, GameObject*> OnCurrencyCollected;   // passes the pickup and its collector
    static inline Event<int> OnCoinSpawned;               // passes the coin's value

    void Collect(GameObject* collector) override;
    void OnSpawn() override;
    void Describe(Fields& f);
protected:
    SoundEventSO* CollectSoundEvent() const override { return currencyType ? currencyType->collectSoundEvent.get() : nullptr; }
};
