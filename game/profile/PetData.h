// Pets and the eggs they hatch from, as lists, menus and the profile know them. What a pet looks like is loaded when it is
// shown: see PetAssetLoader.
#pragma once
#include "game/economy/Price.h"
#include "game/profile/SkinData.h"

class EggDefinitionSO;
class EggVisualsSO;
class PetVisualsSO;

ENUM(PetRarity, Common, Rare, Legendary)

// The prices and distances for pets of one rarity.
struct RarityTier {
    PetRarity rarity = PetRarity::Common;
    Color rarityColor;
    int hatchPrice = 0;                                   // with 0 or less, every player has the egg
    Ref<CurrencyTypeSO> hatchCurrency;                    // none: coins
    float hatchDistance = 500;
    std::vector<int> evolutionPrices, evolutionDistances; // to reach a stage, from the first on; later ones are like the last
    Ref<CurrencyTypeSO> evolutionCurrency;                // none: coins

    int GetEvolutionPrice(int targetStage) const;         // 0 for the base form
    int GetEvolutionDistance(int targetStage) const;      // metres of all runs together
    void Describe(Fields& f);
};

class PetRarityConfigSO final : public Asset {
public:
    std::vector<RarityTier> tiers{
        {.rarity = PetRarity::Common, .rarityColor = {0.8f, 0.8f, 0.8f, 1}, .hatchPrice = 300, .hatchCurrency = {}, .hatchDistance = 300,
         .evolutionPrices = {200, 300, 400}, .evolutionDistances = {1000, 3000, 5000}, .evolutionCurrency = {}},
        {.rarity = PetRarity::Rare, .rarityColor = {0.2f, 0.6f, 1, 1}, .hatchPrice = 500, .hatchCurrency = {}, .hatchDistance = 750,
         .evolutionPrices = {400, 600, 800}, .evolutionDistances = {1500, 4000, 7000}, .evolutionCurrency = {}},
        {.rarity = PetRarity::Legendary, .rarityColor = {1, 0.75f, 0.1f, 1}, .hatchPrice = 750, .hatchCurrency = {}, .hatchDistance = 1500,
         .evolutionPrices = {600, 900, 1200}, .evolutionDistances = {2500, 6000, 10000}, .evolutionCurrency = {}}};
    static const RarityTier& GetTier(PetRarity rarity);   // the tier in the asset PetRarityConfig. Without the asset, it is the default
    void Describe(Fields& f);
};

struct PetRarityHelper {
    static Color GetColor(PetRarity rarity);              // grey without the asset
    static std::string GetLocalizationKey(PetRarity rarity);
    static std::string GetLocalizedName(PetRarity rarity);
};

// What changes at a stage. The base form has no such record.
struct EvolutionStage {
    std::string spineSkinOverride;                        // a skin of the pet's skeleton
    std::string visualsOverridePath;                      // the name of a PetVisualsSO with a skeleton of its own
    Ref<Sprite> iconOverride;
    // A factor for the coins that the special throws out, and for its charge by paws from crates. Those on the road always count the same.
    float specialMultiplier = 1;
    std::string displaySuffix = "v1.0";

    PetVisualsSO* LoadVisualsOverride() const;            // may be nullptr
    void Describe(Fields& f);
};

class PetEvolutionConfigSO final : public Asset {
public:
    std::vector<EvolutionStage> stages;                   // they begin with the first after the base form

    int StageCount() const { return int(stages.size()) + 1; }
    int MaxStageIndex() const { return int(stages.size()); }
    const EvolutionStage* GetStage(int index) const;      // nullptr for the base form, and beyond the last
    bool CanEvolve(int currentStage, int currentProgress, int requiredDistance) const { return currentProgress >= requiredDistance && GetStage(currentStage + 1); }
    void Describe(Fields& f);
};

class PetData final : public Asset {
public:
    std::string petName;                                  // the key in the profile, which is case-insensitive
    Ref<Sprite> icon;
    PetRarity rarity = PetRarity::Common;
    float spineYOffsetWorld = 0, spineYOffsetUI = 0, spineScaleWorld = 1, spineScaleUI = 1;
    Ref<PetEvolutionConfigSO> evolution;                  // without it, the pet gains no experience
    Ref<EggDefinitionSO> egg;                             // the egg from which it hatches
    std::string visualsResourcePath;                      // the name of its PetVisualsSO

    const EvolutionStage* ReachedStage() const;           // the stage of the player's pet. nullptr for the base form
    Sprite* CurrentIcon() const;                          // the picture of that stage
    PetVisualsSO* Visuals() const;                        // nullptr unless they are the ones that are loaded now
    void TellMissingVisuals() const;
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
    Ref<PetData> targetPet;                               // its rarity says what the egg costs, and how far it has to be carried
    Ref<Sprite> eggIcon, silhouetteIcon, crackedIcon;     // only eggIcon has an effect
    std::string visualsResourcePath;                      // the name of its EggVisualsSO

    EggVisualsSO* LoadVisuals() const;                    // may be nullptr
    const RarityTier& Tier() const { return PetRarityConfigSO::GetTier(targetPet ? targetPet->rarity : PetRarity::Common); }
    Price HatchPrice() const { return {Tier().hatchPrice, Tier().hatchCurrency}; }
    void Describe(Fields& f);
};
