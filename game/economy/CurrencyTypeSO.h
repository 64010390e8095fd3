// What the player collects and pays with. A currency knows where its amount goes when it is picked up in a run.
#pragma once
#include "engine/draw/sprite.h"
#include "game/core/SoundEventSO.h"

class IRun;

class CurrencyTypeSO : public Asset {
public:
    std::string id;                                       // wallets, prices and rewards go by it
    std::string localizationKey;
    Ref<Sprite> icon;
    std::string tmpIconTag;                               // name of its picture inside texts
    int amount = 1;                                       // of one pickup
    Ref<Template> worldPrefab;                            // the pickup that bursts out of a treasure chest
    Ref<SoundEventSO> collectSoundEvent;

    virtual void ApplyCurrency(IRun& run, int amount) = 0;
    void Describe(Fields& f);
};

// Goes to the run, times the coin multiplier of the active modifiers.
class CoinTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun& run, int amount) override;
};

class GemTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun& run, int amount) override;
};

// Charges the pet, which hears of the pickup by itself: see PetController.
class PetChargeTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun&, int) override {}
};

// Unlocks characters and pets, see FragmentUnlockService. It goes straight to the player's wallet, and is his whatever
// becomes of the run.
class FragmentTypeSO : public CurrencyTypeSO {
public:
    void ApplyCurrency(IRun& run, int amount) override;
};
