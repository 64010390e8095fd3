// What the player collects and pays with. ApplyCurrency adds what is picked up in a run to the right place.
#pragma once
#include "engine/draw/sprite.h"
#include "game/core/SoundEventSO.h"

class IRun;

class CurrencyTypeSO : public Asset {
public:
    std::string id;                                       // wallets, prices and rewards use this id
    std::string localizationKey;
    Ref<Sprite> icon;
    std::string tmpIconTag;                               // the name of the currency's picture inside texts
    int amount = 1;                                       // the amount of one pickup
    Ref<Template> worldPrefab;                            // the pickup that bursts out of a treasure chest
    Ref<SoundEventSO> collectSoundEvent;

    virtual void ApplyCurrency(IRun& run, int amount) = 0;
    void Describe(Fields& f);
};

// Coins go to the run, and are multiplied by the coin factor of the active modifiers.
class CoinTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun& run, int amount) override;
};

class GemTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun& run, int amount) override;
};

// Charges the pet, which subscribes to the pickup's event itself: see PetController.
class PetChargeTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun&, int) override {}
};

// Unlocks characters and pets, see FragmentUnlockService. It goes straight to the player's wallet, so he keeps it however the run
// ends.
class FragmentTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun& run, int amount) override;
};
