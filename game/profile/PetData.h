// Pets and the eggs they hatch from, as lists, menus and the profile know them.
#pragma once
#include "engine/draw/sprite.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/profile/SkinData.h"

class EggDefinitionSO;

ENUM(PetRarity, Common, Rare, Legendary)

// What is paid and run for a pet of that rarity.
struct RarityTier {
    PetRarity rarity = PetRarity::Common;
    int hatchPrice = 0;                                   // 0 or less: every player has the egg
    Ref<CurrencyTypeSO> hatchCurrency;                    // none: coins
    float hatchDistance = 500;
    void Describe(Fields& f);
};

class PetRarityConfigSO final : public Asset {
public:
    std::vector<RarityTier> tiers;
    static const RarityTier& GetTier(PetRarity rarity);   // of the asset PetRarityConfig; the default tier without it
    void Describe(Fields& f);
};

class PetData final : public Asset {
public:
    std::string petName;                                  // the profile goes by it, in any letter case
    Ref<Sprite> icon;
    PetRarity rarity = PetRarity::Common;
    Ref<EggDefinitionSO> egg;                             // that it hatches from
    std::vector<Ref<SkinData>> skins;

    const RarityTier& Tier() const { return PetRarityConfigSO::GetTier(rarity); }
    void Describe(Fields& f);
};

class PetListSO final : public Asset {
public:
    std::vector<Ref<PetData>> pets;
    void Describe(Fields& f);
};

class EggDefinitionSO final : public Asset {
public:
    std::string eggId;
    Ref<PetData> targetPet;
    Ref<Sprite> eggIcon;

    const RarityTier& Tier() const { return PetRarityConfigSO::GetTier(targetPet ? targetPet->rarity : PetRarity::Common); }
    bool IsFree() const { return Tier().hatchPrice <= 0; }
    void Describe(Fields& f);
};
