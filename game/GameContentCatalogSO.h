// All content of the game in one asset:  GameManager::Content().GetCharacter("Courier")
// Names and ids are case-insensitive. What isn't found is nullptr, -1, 0 or an empty list, also when a whole list is missing.
// It lists assets from every folder, so it stands beside the folders, and each may ask it.
#pragma once
#include "engine/scene/assets.h"

class CharacterData;
class CharacterListSO;
class CurrencyCatalogSO;
class CurrencyTypeSO;
class ExploitDatabaseSO;
class LevelConfigSO;
class LevelInfoSO;
class LevelListSO;
class LoadingScreenConfigSO;
class ModifierDatabaseSO;
class PetData;
class PetListSO;
class PlaceableCatalogSO;
class PlaceableItemSO;
class ProductCatalogSO;
class ProductEntrySO;
class Sprite;
class TipsListSO;
class UpgradeCatalogSO;
class UpgradeDefinitionSO;
struct ProductEntry;

class GameContentCatalogSO final : public Asset {
public:
    int version = 3;                                      // the version of the file format
    Ref<CharacterListSO> characterList;
    Ref<PetListSO> petList;
    Ref<LevelListSO> levelList;
    Ref<CurrencyCatalogSO> currencyCatalog;
    Ref<ProductCatalogSO> productCatalog;
    Ref<PlaceableCatalogSO> placeableCatalog;
    Ref<UpgradeCatalogSO> upgradeCatalog;
    Ref<ModifierDatabaseSO> modifierDatabase;
    Ref<ExploitDatabaseSO> exploitDatabase;
    Ref<TipsListSO> tipsList;
    Ref<LoadingScreenConfigSO> loadingScreenConfig;       // has no effect: screens name their own
    Ref<LevelConfigSO> tutorialLevelConfig;
    std::string starterEggId;                             // has no effect: nothing reads it

    // Indices are positions in the authored lists, missing entries included, and so are the counts. The lists that are
    // returned hold the entries that are there and have a name.
    CharacterData* GetCharacter(std::string_view name) const;
    CharacterData* GetCharacterByIndex(int index) const;
    int GetCharacterIndex(std::string_view name) const;
    std::vector<CharacterData*> Characters() const;
    int CharacterCount() const;

    PetData* GetPet(std::string_view name) const;
    PetData* GetPetByIndex(int index) const;
    int GetPetIndex(std::string_view name) const;
    std::vector<PetData*> Pets() const;
    int PetCount() const;

    LevelInfoSO* GetLevelByName(std::string_view name) const;
    LevelInfoSO* GetLevelByIndex(int index) const;
    int GetLevelIndex(std::string_view name) const;
    std::vector<LevelInfoSO*> Levels() const;
    int LevelCount() const;
    std::vector<int> FreeLevels() const;                  // indices of the levels that every player may run

    CurrencyTypeSO* GetCurrency(std::string_view id) const;
    CurrencyTypeSO* GetCurrencyByIndex(int index) const;
    int GetCurrencyIndex(std::string_view id) const;
    std::vector<CurrencyTypeSO*> Currencies() const;
    int CurrencyCount() const;
    Sprite* GetCurrencyIcon(std::string_view id) const;
    std::string GetCurrencyDisplayName(std::string_view id) const;   // the id itself when there is none
    CurrencyTypeSO* GetDefaultCurrency() const;

    ProductEntry* GetProduct(std::string_view id) const;
    std::vector<ProductEntry*> Products() const;
    std::vector<ProductEntry*> SoftCurrencyProducts() const;   // paid for with currencies of the game
    ProductEntrySO* GetProductForUpgrade(std::string_view upgradeId) const;

    PlaceableItemSO* GetPlaceable(std::string_view id) const;
    const std::vector<Ref<PlaceableItemSO>>& Placeables() const;

    UpgradeDefinitionSO* GetUpgrade(std::string_view upgradeId) const;
    UpgradeDefinitionSO* GetUpgradeByIndex(int index) const;
    int GetUpgradeIndex(std::string_view upgradeId) const;
    std::vector<UpgradeDefinitionSO*> Upgrades() const;
    std::vector<UpgradeDefinitionSO*> GetCappedUpgrades() const;
    std::vector<UpgradeDefinitionSO*> GetUnlimitedUpgrades() const;
    int UpgradeCount() const;
    struct UpgradeDisplayData { Sprite* icon = nullptr; std::string nameKey, descriptionKey; };
    UpgradeDisplayData GetUpgradeDisplayData(std::string_view upgradeId) const;   // names the upgrade like its product. Without a product, the id is the name

    int ModifierCount() const;

    void DumpSummary() const;                             // logs how much there is of everything
    void WarnOfDuplicates() const;                        // names that occur twice: only the first is ever found
    void Describe(Fields& f);
};
