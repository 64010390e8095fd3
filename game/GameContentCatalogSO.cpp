/*
 * Answers questions about the game's content by passing them on to separate list assets. Given
 * puts an empty list in place of a missing one, so the getters need no null checks of their own.
 * Characters, pets and levels are searched here with shared helpers, while currencies, products,
 * placeables and upgrades have catalogues that do their own searching. The tie between an upgrade
 * and its product is worked out here from the products' rewards. The last part only logs, and
 * changes no content.
 */
#include "game/GameContentCatalogSO.h"
#include "engine/base/format.h"
#include "game/core/ContentList.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/economy/CurrencyCatalogSO.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/exploits/ExploitSO.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/menus/LoadingScreenConfigSO.h"
#include "game/menus/TipsListSO.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/CharacterData.h"
#include "game/profile/PetData.h"
#include "game/store/ProductCatalogSO.h"
#include <set>

ASSET(GameContentCatalogSO)
void GameContentCatalogSO::Describe(Fields& f) {
    FIELDS(version, characterList, petList, levelList, currencyCatalog, productCatalog, placeableCatalog, upgradeCatalog, modifierDatabase, exploitDatabase,
           tipsList, loadingScreenConfig, tutorialLevelConfig, starterEggId);
}

// An empty one stands in for a list that is missing.
template <class List> static const List& Given(const Ref<List>& list) {
    // There is one such object for each list type, and it lives until the program ends. Getters
    // may therefore return references into it, as Placeables does; a temporary would be gone by
    // then.
    static const List none;
    return list ? *list : none;
}

// Keeps the entries that are present and whose name is more than blanks. `nameOf` goes through
// std::invoke, so it can point to a field or to a method without arguments.
template <class T, class Name> static std::vector<T*> Named(const std::vector<Ref<T>>& list, Name nameOf) {
    return PresentEntries(list, [&](const T& entry) { return !Trim(std::invoke(nameOf, entry)).empty(); });
}

// ---- characters, pets, levels ----

CharacterData* GameContentCatalogSO::GetCharacter(std::string_view name) const { return FindEntry(Given(characterList).characters, &CharacterData::characterName, name); }
// Looks in the authored list, not in what Characters() returns, and the two may number entries
// differently. In a list of A, a missing entry and B, B has index 2 and the count is 3, yet
// Characters() holds it at position 1. The same goes for pets and levels.
CharacterData* GameContentCatalogSO::GetCharacterByIndex(int index) const { return EntryAt(Given(characterList).characters, index); }
int GameContentCatalogSO::GetCharacterIndex(std::string_view name) const { return IndexOfEntry(Given(characterList).characters, &CharacterData::characterName, name); }
std::vector<CharacterData*> GameContentCatalogSO::Characters() const { return Named(Given(characterList).characters, &CharacterData::characterName); }
int GameContentCatalogSO::CharacterCount() const { return int(Given(characterList).characters.size()); }

PetData* GameContentCatalogSO::GetPet(std::string_view name) const { return FindEntry(Given(petList).pets, &PetData::petName, name); }
PetData* GameContentCatalogSO::GetPetByIndex(int index) const { return EntryAt(Given(petList).pets, index); }
int GameContentCatalogSO::GetPetIndex(std::string_view name) const { return IndexOfEntry(Given(petList).pets, &PetData::petName, name); }
std::vector<PetData*> GameContentCatalogSO::Pets() const { return Named(Given(petList).pets, &PetData::petName); }
int GameContentCatalogSO::PetCount() const { return int(Given(petList).pets.size()); }

LevelInfoSO* GameContentCatalogSO::GetLevelByName(std::string_view name) const { return FindEntry(Given(levelList).levels, &LevelInfoSO::LevelName, name); }
LevelInfoSO* GameContentCatalogSO::GetLevelByIndex(int index) const { return EntryAt(Given(levelList).levels, index); }
int GameContentCatalogSO::GetLevelIndex(std::string_view name) const { return IndexOfEntry(Given(levelList).levels, &LevelInfoSO::LevelName, name); }
std::vector<LevelInfoSO*> GameContentCatalogSO::Levels() const { return Named(Given(levelList).levels, &LevelInfoSO::LevelName); }
int GameContentCatalogSO::LevelCount() const { return int(Given(levelList).levels.size()); }

std::vector<int> GameContentCatalogSO::FreeLevels() const {
    std::vector<int> free;
    // A missing entry is skipped but keeps its number, so the results fit GetLevelByIndex. A free
    // level, a gap, a paid level and a free level give 0 and 3.
    for (int i = 0; i < LevelCount(); i++) if (auto* level = GetLevelByIndex(i); level && level->IsFree()) free.push_back(i);
    return free;
}

// ---- currencies, placeables, upgrades, modifiers ----

CurrencyTypeSO* GameContentCatalogSO::GetCurrency(std::string_view id) const { return Given(currencyCatalog).GetById(id); }
CurrencyTypeSO* GameContentCatalogSO::GetCurrencyByIndex(int index) const { return Given(currencyCatalog).GetByIndex(index); }
int GameContentCatalogSO::GetCurrencyIndex(std::string_view id) const { return Given(currencyCatalog).GetIndex(id); }
std::vector<CurrencyTypeSO*> GameContentCatalogSO::Currencies() const { return Given(currencyCatalog).Items(); }
int GameContentCatalogSO::CurrencyCount() const { return Given(currencyCatalog).Count(); }
Sprite* GameContentCatalogSO::GetCurrencyIcon(std::string_view id) const { return Given(currencyCatalog).GetIcon(id); }
// What to show for an unknown id is decided by the catalogue. A missing catalogue takes the same
// path through an empty one, so no second fallback is needed here.
std::string GameContentCatalogSO::GetCurrencyDisplayName(std::string_view id) const { return Given(currencyCatalog).GetDisplayName(id); }
CurrencyTypeSO* GameContentCatalogSO::GetDefaultCurrency() const { return Given(currencyCatalog).GetDefault(); }

ProductEntry* GameContentCatalogSO::GetProduct(std::string_view id) const { return Given(productCatalog).Get(id); }
// A condition that accepts everything makes this the same walk as SoftCurrencyProducts, without
// its selection.
std::vector<ProductEntry*> GameContentCatalogSO::Products() const { return Given(productCatalog).Filter([](auto&) { return true; }); }
std::vector<ProductEntry*> GameContentCatalogSO::SoftCurrencyProducts() const { return Given(productCatalog).Filter(&ProductEntry::IsSoft); }

// Finds the product by searching backwards, since a product points to its upgrade through its
// reward and this search uses no link the other way. It walks the product assets in order, and the
// first match wins.
ProductEntrySO* GameContentCatalogSO::GetProductForUpgrade(std::string_view upgradeId) const {
    std::string wanted = UpgradeDefinitionSO::Normalize(upgradeId);
    // An id with nothing left after normalizing is refused, or it would match a reward whose
    // upgrade has no id filled in.
    if (wanted.empty()) return nullptr;
    for (auto& product : Given(productCatalog).ProductAssets()) {
        // The cast gives nullptr both for a product without a reward and for one with another kind
        // of reward, so the check below passes over both.
        auto* reward = product ? dynamic_cast<UpgradeRewardConfigSO*>(product->rewardConfig.get()) : nullptr;
        if (reward && reward->definition && UpgradeDefinitionSO::Normalize(reward->definition->upgradeId) == wanted) return product.get();
    }
    return nullptr;
}

PlaceableItemSO* GameContentCatalogSO::GetPlaceable(std::string_view id) const { return Given(placeableCatalog).GetById(id); }
// Returns the catalogue's own list by reference, with nothing filtered out here. Check each Ref
// before using it, and don't keep the reference longer than the catalogue.
const std::vector<Ref<PlaceableItemSO>>& GameContentCatalogSO::Placeables() const { return Given(placeableCatalog).items; }

UpgradeDefinitionSO* GameContentCatalogSO::GetUpgrade(std::string_view upgradeId) const { return Given(upgradeCatalog).GetById(upgradeId); }
UpgradeDefinitionSO* GameContentCatalogSO::GetUpgradeByIndex(int index) const { return Given(upgradeCatalog).GetByIndex(index); }
int GameContentCatalogSO::GetUpgradeIndex(std::string_view upgradeId) const { return Given(upgradeCatalog).GetIndex(upgradeId); }
std::vector<UpgradeDefinitionSO*> GameContentCatalogSO::Upgrades() const { return Given(upgradeCatalog).Items(); }
std::vector<UpgradeDefinitionSO*> GameContentCatalogSO::GetCappedUpgrades() const { return Given(upgradeCatalog).GetCapped(); }
std::vector<UpgradeDefinitionSO*> GameContentCatalogSO::GetUnlimitedUpgrades() const { return Given(upgradeCatalog).GetUnlimited(); }
int GameContentCatalogSO::UpgradeCount() const { return Given(upgradeCatalog).Count(); }

int GameContentCatalogSO::ModifierCount() const { return int(Given(modifierDatabase).modifiers.size()); }

// ---- maintenance ----

GameContentCatalogSO::UpgradeDisplayData GameContentCatalogSO::GetUpgradeDisplayData(std::string_view upgradeId) const {
    auto* product = GetProductForUpgrade(upgradeId);
    // Only the name is set, so the icon stays nullptr and the description key empty. For an id
    // "speed" without a product the result is nullptr, "speed" and "".
    if (!product) return {.nameKey = std::string(upgradeId)};
    // The icon is handed out as a plain pointer, which does not keep the sprite alive; the
    // product's own reference does that.
    return {product->icon.get(), product->localizationKey, product->descriptionKey};
}

void GameContentCatalogSO::DumpSummary() const {
    // The counts of characters, pets and levels are sizes of the authored lists, so they can be
    // higher than the number of entries that the lookups can return.
    Note("", "[GameContentCatalogSO] Summary (v{0}):\n  Characters: {1}\n  Pets: {2}\n  Levels: {3}\n  Currencies: {4}\n  Products: {5}\n  Placeables: {6}\n  Upgrades: {7}",
         version, CharacterCount(), PetCount(), LevelCount(), CurrencyCount(), Products().size(), Placeables().size(), UpgradeCount());
}

// Expects entries that are present, as Named delivers them: a null entry would be dereferenced,
// and nameless ones would be reported as duplicates of each other.
template <class T, class Name> static void WarnOf(const char* kind, const std::vector<T*>& entries, Name nameOf) {
    std::set<std::string> seen;
    for (const T* entry : entries) {
        // If `nameOf` returns a new string instead of a reference to a field, binding it to this
        // reference keeps it alive for the rest of the loop body.
        const std::string& name = std::invoke(nameOf, *entry);
        // Names are compared in lower case, so "courier" after "Courier" is reported. insert tells
        // whether the name was new; one that occurs three times is therefore logged twice.
        if (!seen.insert(ToLower(name)).second) Logger::LogWarning(Format("[GameContentCatalogSO] Duplicate {0} name '{1}' ignored.", kind, name));
    }
}

void GameContentCatalogSO::WarnOfDuplicates() const {
    // Uses the filtered lists. Ids of currencies, products, placeables and upgrades are not
    // checked here.
    WarnOf("character", Characters(), &CharacterData::characterName);
    WarnOf("pet", Pets(), &PetData::petName);
    WarnOf("level", Levels(), &LevelInfoSO::LevelName);
}
