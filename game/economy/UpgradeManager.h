// The levels of the player's upgrades, and their effects:
//     lives += UpgradeManager::Level(UpgradeIds::ExtraLives);
//     loot *= UpgradeManager::Multiplier("enemy_loot", 0.1f);
// Ids are compared without case and surrounding blanks.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/IgnoreCase.h"
#include <map>
#include <memory>

class GameContentCatalogSO;
class UpgradeDefinitionSO;
struct UpgradeLevelEntry;

struct UpgradeIds {
    static constexpr const char
        *ExtraLives = "extra_lives", *DataCompression = "data_compression", *AiCore = "ai_core", *PetCoinExplosion = "pet_coin_explosion",
        *PetChargeSpeed = "pet_charge_speed", *PowerUpSpawn = "powerup_spawn", *SuperCoinSpawn = "supercoin_spawn", *FragmentSpawn = "fragment_spawn";
};

// May limit or refuse added levels, and change an upgrade's effect. Rules of a higher priority are called first.
class IUpgradeRule {
public:
    virtual ~IUpgradeRule() = default;
    virtual int Priority() const = 0;
    virtual bool BeforeAdd(const std::string& /*upgradeId*/, int& /*levels*/) { return true; }   // returns false to refuse the levels
    virtual void AfterAdd(const std::string& /*upgradeId*/, int /*newLevel*/) {}
    virtual float ModifyEffect(std::string_view /*upgradeId*/, float baseEffect) { return baseEffect; }
};

struct UpgradeChangedEventArgs {
    std::string Id;
    int OldLevel = 0, NewLevel = 0;
    int Added() const { return NewLevel - OldLevel; }     // negative when levels were taken away
};

class UpgradeManager : public Component {
public:
    UpgradeManager();
    static inline Ref<UpgradeManager> Instance;
    static int Level(std::string_view upgradeId) { return Instance ? Instance->GetEffectiveLevel(upgradeId) : 0; }
    static float Multiplier(std::string_view upgradeId, float defaultEffect) { return Instance ? Instance->GetUpgradeMultiplier(upgradeId, defaultEffect) : 1; }

    // ---- levels ----
    int GetLevel(std::string_view upgradeId) const;
    int GetEffectiveLevel(std::string_view upgradeId) const;   // it is limited to the highest level, which a profile may exceed
    bool HasUpgrade(std::string_view upgradeId) const { return GetLevel(upgradeId) > 0; }
    int GetMaxLevel(std::string_view upgradeId) const;    // 0: no limit
    bool IsMaxLevel(std::string_view upgradeId) const;
    int ActiveUpgradeCount() const;
    const std::map<std::string, int, IgnoreCase>& GetAllLevels() const { return _levels; }

    // Adds at least one level, and no more than its definition and the rules allow. False, without any change, if they allow none.
    bool AddUpgrade(std::string_view upgradeId, int levels = 1) { std::string reason; return TryAddUpgrade(upgradeId, levels, reason); }
    bool TryAddUpgrade(std::string_view upgradeId, int levels, std::string& reason);
    void AddFragmentSpawnChanceUpgrade(std::string_view fragmentItemId, int levels);
    void SetLevel(std::string_view upgradeId, int level); // may exceed the highest level
    void ResetUpgrade(std::string_view upgradeId) { SetLevel(upgradeId, 0); }
    void ResetUpgrades();
    Event<const std::string&, int> OnGenericUpgradeChanged;   // id, new level
    Event<const UpgradeChangedEventArgs&> OnUpgradeChanged;   // the same, with more details
    Event<> OnUpgradesReset;

    // ---- effects. `defaultEffect` is the effect of one level, for an upgrade without a definition ----
    float GetEffectPerLevel(std::string_view upgradeId, float defaultEffect = 0.1f) const;
    float GetUpgradeMultiplier(std::string_view upgradeId, float defaultEffect = 0.1f) const;
    float GetModifiedEffect(std::string_view upgradeId, float baseEffect) const;   // applies the rules to an effect
    float GetGenericSpawnChanceMultiplier(std::string_view upgradeId, float perLevel = 0.05f) const;
    float GetPowerUpSpawnMultiplier() const { return GetGenericSpawnChanceMultiplier(UpgradeIds::PowerUpSpawn, GetEffectPerLevel(UpgradeIds::PowerUpSpawn, 0.05f)); }
    float GetSuperCoinSpawnMultiplier() const { return GetGenericSpawnChanceMultiplier(UpgradeIds::SuperCoinSpawn); }
    float GetFragmentSpawnMultiplier() const { return GetGenericSpawnChanceMultiplier(UpgradeIds::FragmentSpawn); }
    float GetFragmentSpawnChanceMultiplier(std::string_view fragmentItemId) const;

    // ---- rules ----
    void RegisterRule(std::shared_ptr<IUpgradeRule> rule);   // registering it again has no effect
    void UnregisterRule(const std::shared_ptr<IUpgradeRule>& rule) { std::erase(_rules, rule); }

    // ---- definitions ----
    void InitializeFromCatalog(GameContentCatalogSO* catalog);   // only the first one counts
    void ReloadDefinitions();                             // takes the catalogue that the game manager has now
    UpgradeDefinitionSO* GetDefinition(std::string_view upgradeId) const;   // nullptr when there is none
    std::vector<UpgradeDefinitionSO*> GetAllDefinitions() const;
    std::vector<UpgradeDefinitionSO*> GetActiveDefinitions() const;   // definitions of the upgrades that the player has

    // ---- for the profile, without raising events ----
    void ApplyUpgradeLevelEntries(const std::vector<UpgradeLevelEntry>& entries);
    std::vector<UpgradeLevelEntry> GetUpgradeLevelEntries() const;
    std::string GetDebugSummary() const;

    void Awake() override;
private:
    void LoadDefinitionsFromCatalog(GameContentCatalogSO* catalog);
    void EmitUpgradeChanged(const std::string& id, int oldLevel, int newLevel);

    std::map<std::string, int, IgnoreCase> _levels;       // the keys are normalised ids
    std::vector<std::shared_ptr<IUpgradeRule>> _rules;
    Ref<GameContentCatalogSO> _catalog;
};
