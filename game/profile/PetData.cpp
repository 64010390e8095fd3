#include "game/profile/PetData.h"

ASSET(PetRarityConfigSO)
ASSET(PetData)
ASSET(PetListSO)
ASSET(EggDefinitionSO)
void RarityTier::Describe(Fields& f) { FIELDS(rarity, hatchPrice, hatchCurrency, hatchDistance); }
void PetRarityConfigSO::Describe(Fields& f) { FIELDS(tiers); }
void PetData::Describe(Fields& f) { FIELDS(petName, icon, rarity, egg, skins); }
void PetListSO::Describe(Fields& f) { FIELDS(pets); }
void EggDefinitionSO::Describe(Fields& f) { FIELDS(eggId, targetPet, eggIcon); }

const RarityTier& PetRarityConfigSO::GetTier(PetRarity rarity) {
    static const RarityTier usual;
    auto config = Assets::Find<PetRarityConfigSO>("PetRarityConfig");
    if (!config || config->tiers.empty()) return usual;
    for (auto& tier : config->tiers) if (tier.rarity == rarity) return tier;
    return config->tiers.front();
}
