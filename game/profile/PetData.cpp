/*
 * Describes the assets of pets and eggs and works out what depends on rarity or evolution. Prices,
 * distances and colours come from one shared rarity config, with fallbacks when it or a tier is
 * absent. The stage a pet has reached is read from the player's progress under petName and selects
 * the icon. Visuals are those of PetAssetLoader, and only while they belong to this pet.
 */
#include "game/profile/PetData.h"
#include "game/core/Logger.h"
#include "game/core/calls.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PetVisualsSO.h"
#include "game/profile/PlayerManager.h"

ASSET(PetRarityConfigSO)
ASSET(PetEvolutionConfigSO)
ASSET(PetData)
ASSET(PetListSO)
ASSET(PetAnimationsSO)
ASSET(PetVisualsSO)
ASSET(EggDefinitionSO)
ASSET(EggVisualsSO)

void RarityTier::Describe(Fields& f) {
    FIELDS(rarity, rarityColor, hatchPrice, hatchCurrency, hatchDistance, evolutionPrices, evolutionDistances, evolutionCurrency);
}
void PetRarityConfigSO::Describe(Fields& f) { FIELDS(tiers); }
void EvolutionStage::Describe(Fields& f) { FIELDS(spineSkinOverride, visualsOverridePath, iconOverride, specialMultiplier, displaySuffix); }
void PetEvolutionConfigSO::Describe(Fields& f) { FIELDS(stages); }
void PetData::Describe(Fields& f) {
    FIELDS(petName, icon, rarity, spineYOffsetWorld, spineYOffsetUI, spineScaleWorld, spineScaleUI, evolution, egg, visualsResourcePath);
}
void PetListSO::Describe(Fields& f) { FIELDS(pets); }
void PetAnimationsSO::Describe(Fields& f) {
    FIELDS(idleAnims, idleMode, run, special, jumpStart, jumpUp, jumpDown, jumpLand, defaultMix, minRunTimeScale, maxRunTimeScale);
}
void PetVisualsSO::Describe(Fields& f) { FIELDS(skeletonData, animations, spineSkinOverrides, skins, vfxPrefab); }
void EggDefinitionSO::Describe(Fields& f) { FIELDS(eggId, targetPet, eggIcon, silhouetteIcon, crackedIcon, visualsResourcePath); }
void EggVisualsSO::Describe(Fields& f) {
    FIELDS(skeletonData, skeletonUIMaterial, spineSkinOverrides, spineScaleUI, spineYOffsetUI, spineCeremonyScale, idleAnimation, shakeAnimation, hatchAnimation);
}

// ---- rarity ----

static PetRarityConfigSO* RarityConfig() { return Assets::Find<PetRarityConfigSO>("PetRarityConfig"); }

// The first tier of that rarity wins. A rarity without a tier gets the first tier of the config,
// so callers always have something to read.
const RarityTier& PetRarityConfigSO::GetTier(PetRarity rarity) {
    // Static because the result is a reference: it must outlive the call when there is no config.
    static const RarityTier usual;
    auto* config = RarityConfig();
    if (!config || config->tiers.empty()) return usual;
    for (auto& tier : config->tiers) if (tier.rarity == rarity) return tier;
    return config->tiers.front();
}

// Stages count from 1, and those beyond the list use its last value. With {100, 250}, stage 1
// gives 100, stages 2 and 5 give 250, and stage 0 gives 0, as does an empty list.
static int OfStage(const std::vector<int>& values, int stage) {
    return stage <= 0 || values.empty() ? 0 : values[std::min(size_t(stage), values.size()) - 1];
}
int RarityTier::GetEvolutionPrice(int targetStage) const { return OfStage(evolutionPrices, targetStage); }
int RarityTier::GetEvolutionDistance(int targetStage) const { return OfStage(evolutionDistances, targetStage); }

Color PetRarityHelper::GetColor(PetRarity rarity) {
    auto* config = RarityConfig();
    // Grey is used only without a config or tiers. This is tested here because GetTier would
    // answer with a default tier and hide the difference.
    return config && !config->tiers.empty() ? PetRarityConfigSO::GetTier(rarity).rarityColor : Color{0.8f, 0.8f, 0.8f, 1};
}
std::string PetRarityHelper::GetLocalizationKey(PetRarity rarity) {
    return rarity == PetRarity::Rare ? "PET_RARITY_RARE" : rarity == PetRarity::Legendary ? "PET_RARITY_LEGENDARY" : "PET_RARITY_COMMON";
}
std::string PetRarityHelper::GetLocalizedName(PetRarity rarity) { return Localize(GetLocalizationKey(rarity), EnumName(rarity)); }

// ---- pets ----

PetVisualsSO* EvolutionStage::LoadVisualsOverride() const { return Assets::Find<PetVisualsSO>(visualsOverridePath); }

const EvolutionStage* PetEvolutionConfigSO::GetStage(int index) const {
    // Stage 0 is the pet before any evolution and has no entry, so index 1 is stages[0].
    return index <= 0 || index > MaxStageIndex() ? nullptr : &stages[size_t(index - 1)];
}

const EvolutionStage* PetData::ReachedStage() const {
    // nullptr also for a pet that can't evolve, or while there is no profile, so callers must test
    // the result.
    return evolution && PlayerManager::Instance ? evolution->GetStage(PlayerManager::Instance->PetProgress().GetStage(petName)) : nullptr;
}
Sprite* PetData::CurrentIcon() const {
    const EvolutionStage* stage = ReachedStage();
    // A stage without an icon of its own shows the pet's base icon, not that of an earlier stage.
    return stage && stage->iconOverride ? stage->iconOverride.get() : icon.get();
}

// As with characters, nullptr means that the loader currently holds another pet's visuals or none.
PetVisualsSO* PetData::Visuals() const { return PetAssetLoader::IsLoaded(this) ? PetAssetLoader::Current() : nullptr; }
void PetData::TellMissingVisuals() const {
    // An empty path and a failed load get different messages, since the first is mended in the
    // pet's asset and the second at the path it names.
    if (visualsResourcePath.empty()) Logger::LogWarning("[PetAssetLoader] VisualsResourcePath is empty for " + petName + ".");
    else Logger::LogWarning("[PetAssetLoader] Failed to load PetVisualsSO at '" + visualsResourcePath + "' for " + petName + ".");
}

void PetAnimationsSO::OnValidate() {
    // A default-constructed asset supplies the names, so the defaults are written only once, in
    // the class. A name that was emptied gets its default back, while names that were filled in
    // stay.
    static const PetAnimationsSO usual;
    for (auto name : {&PetAnimationsSO::run, &PetAnimationsSO::special, &PetAnimationsSO::jumpStart, &PetAnimationsSO::jumpUp, &PetAnimationsSO::jumpDown, &PetAnimationsSO::jumpLand})
        if ((this->*name).empty()) this->*name = usual.*name;
}

EggVisualsSO* EggDefinitionSO::LoadVisuals() const { return Assets::Find<EggVisualsSO>(visualsResourcePath); }
