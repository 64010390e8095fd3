#include "game/economy/UpgradeManager.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/Note.h"
#include "game/core/Saturate.h"
#include "game/core/SingleInstance.h"
#include "game/core/calls.h"
#include "game/economy/StoredAmounts.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include <algorithm>

COMPONENT(UpgradeManager)
void UpgradeManager::Awake() { BecomeInstance(this); }

namespace {
// Whatever is beyond the highest level isn't added.
struct MaxLevelRule final : IUpgradeRule {
    const UpgradeManager& upgrades;
    explicit MaxLevelRule(const UpgradeManager& of) : upgrades(of) {}
    int Priority() const override { return 100; }
    bool BeforeAdd(const std::string& id, int& levels) override {
        const int highest = upgrades.GetMaxLevel(id);
        if (highest > 0) levels = std::min(levels, std::max(0, highest - upgrades.GetLevel(id)));
        return highest <= 0 || levels > 0;
    }
};
}

UpgradeManager::UpgradeManager() { RegisterRule(std::make_shared<MaxLevelRule>(*this)); }

void UpgradeManager::RegisterRule(std::shared_ptr<IUpgradeRule> rule) {
    if (!rule || std::ranges::find(_rules, rule) != _rules.end()) return;
    _rules.push_back(std::move(rule));
    std::ranges::stable_sort(_rules, std::greater(), [](auto& r) { return r->Priority(); });
}

static std::string IdOf(std::string_view upgradeId) { return UpgradeDefinitionSO::Normalize(upgradeId); }
static std::string FragmentUpgrade(std::string_view fragmentItemId) {
    std::string id = IdOf(fragmentItemId);
    return id.empty() ? "" : "fragment_" + id;
}

// ---- definitions ----

void UpgradeManager::InitializeFromCatalog(GameContentCatalogSO* catalog) {
    if (!catalog) return Logger::LogWarning("[UpgradeManager] InitializeFromCatalog called with null catalog", Tags::Player);
    if (_catalog) return Note(Tags::Player, "[UpgradeManager] Definitions already loaded, skipping");
    LoadDefinitionsFromCatalog(catalog);
}

void UpgradeManager::ReloadDefinitions() {
    GameContentCatalogSO* catalog = GameManager::Instance ? GameManager::Instance->ContentCatalog() : nullptr;
    if (!catalog) return Logger::LogWarning("[UpgradeManager] Cannot reload - no catalog available", Tags::Player);
    LoadDefinitionsFromCatalog(catalog);
}

void UpgradeManager::LoadDefinitionsFromCatalog(GameContentCatalogSO* catalog) {
    _catalog = catalog;
    Note(Tags::Player, "[UpgradeManager] Loaded {0} upgrade definitions from catalog", GetAllDefinitions().size());
}

UpgradeDefinitionSO* UpgradeManager::GetDefinition(std::string_view upgradeId) const { return _catalog ? _catalog->GetUpgrade(upgradeId) : nullptr; }
std::vector<UpgradeDefinitionSO*> UpgradeManager::GetAllDefinitions() const { return _catalog ? _catalog->Upgrades() : std::vector<UpgradeDefinitionSO*>(); }
std::vector<UpgradeDefinitionSO*> UpgradeManager::GetActiveDefinitions() const {
    auto active = GetAllDefinitions();
    std::erase_if(active, [&](auto* definition) { return !HasUpgrade(definition->upgradeId); });
    return active;
}

// ---- levels: if a rule throws, that is reported, and the rule is skipped ----

int UpgradeManager::GetLevel(std::string_view upgradeId) const {
    auto found = _levels.find(Trim(upgradeId));
    return found == _levels.end() ? 0 : found->second;
}

int UpgradeManager::GetMaxLevel(std::string_view upgradeId) const {
    auto* definition = GetDefinition(upgradeId);
    return definition ? definition->maxLevel : 0;
}

int UpgradeManager::GetEffectiveLevel(std::string_view upgradeId) const {
    const int level = GetLevel(upgradeId), highest = GetMaxLevel(upgradeId);
    return highest > 0 ? std::min(level, highest) : level;
}

bool UpgradeManager::IsMaxLevel(std::string_view upgradeId) const {
    int highest = GetMaxLevel(upgradeId);
    return highest > 0 && GetLevel(upgradeId) >= highest;
}

int UpgradeManager::ActiveUpgradeCount() const { return int(std::ranges::count_if(_levels, [](auto& entry) { return entry.second > 0; })); }

bool UpgradeManager::TryAddUpgrade(std::string_view upgradeId, int levels, std::string& reason) {
    const std::string id = IdOf(upgradeId);
    levels = std::max(levels, 1);
    reason = id.empty() ? "Invalid upgrade id" : "";
    const auto rules = _rules;                            // a rule may unregister itself
    for (size_t i = 0; i < rules.size() && reason.empty(); i++)
        Guard("BeforeAdd", [&] { if (!rules[i]->BeforeAdd(id, levels)) reason = "Vetoed by rule"; });
    if (reason.empty() && levels <= 0) reason = "No levels to add after rules";
    if (!reason.empty()) return false;

    const int previous = GetLevel(id), level = _levels[id] = SaturatingAdd(previous, levels);
    for (auto& rule : rules) Guard("AfterAdd", [&] { rule->AfterAdd(id, level); });
    EmitUpgradeChanged(id, previous, level);
    SaveProfile();
    return true;
}

void UpgradeManager::EmitUpgradeChanged(const std::string& id, int oldLevel, int newLevel) {
    OnGenericUpgradeChanged(id, newLevel);
    OnUpgradeChanged({.Id = id, .OldLevel = oldLevel, .NewLevel = newLevel});
}

void UpgradeManager::AddFragmentSpawnChanceUpgrade(std::string_view fragmentItemId, int levels) {
    if (levels > 0) AddUpgrade(FragmentUpgrade(fragmentItemId), levels);
}

void UpgradeManager::SetLevel(std::string_view upgradeId, int level) {
    std::string id = IdOf(upgradeId);
    int previous = GetLevel(id);
    level = std::max(level, 0);
    if (id.empty() || level == previous) return;
    _levels[id] = level;
    EmitUpgradeChanged(id, previous, level);
    SaveProfile();
}

void UpgradeManager::ResetUpgrades() {
    _levels.clear();
    OnUpgradesReset();
    SaveProfile();
    Note(Tags::Player, "[UpgradeManager] All upgrades reset");
}

// ---- effects ----

float UpgradeManager::GetEffectPerLevel(std::string_view upgradeId, float defaultEffect) const {
    auto* definition = GetDefinition(upgradeId);
    return definition ? std::max(definition->EffectPerLevel(), 0.f) : defaultEffect;
}

float UpgradeManager::GetUpgradeMultiplier(std::string_view upgradeId, float defaultEffect) const {
    return 1 + std::max(GetEffectPerLevel(upgradeId, defaultEffect), 0.f) * float(GetEffectiveLevel(upgradeId));
}

float UpgradeManager::GetModifiedEffect(std::string_view upgradeId, float effect) const {
    for (auto& rule : _rules) Guard("ModifyEffect", [&] { effect = rule->ModifyEffect(upgradeId, effect); });
    return effect;
}

float UpgradeManager::GetGenericSpawnChanceMultiplier(std::string_view upgradeId, float perLevel) const {
    return HasUpgrade(upgradeId) ? GetModifiedEffect(upgradeId, 1 + std::clamp(perLevel, 0.f, 1.f) * float(GetEffectiveLevel(upgradeId))) : 1;
}

float UpgradeManager::GetFragmentSpawnChanceMultiplier(std::string_view fragmentItemId) const {
    return GetGenericSpawnChanceMultiplier(FragmentUpgrade(fragmentItemId));
}

// ---- for the profile ----

void UpgradeManager::ApplyUpgradeLevelEntries(const std::vector<UpgradeLevelEntry>& entries) {
    _levels.clear();
    for (auto& e : entries) if (std::string id = IdOf(e.id); !id.empty()) _levels[id] = std::max(e.level, 0);
}

std::vector<UpgradeLevelEntry> UpgradeManager::GetUpgradeLevelEntries() const {
    std::vector<UpgradeLevelEntry> entries;
    for (auto& [id, level] : _levels) entries.push_back({id, level});
    return entries;
}

std::string UpgradeManager::GetDebugSummary() const {
    std::string text = Format("[UpgradeManager] Active Upgrades ({0}):\n", ActiveUpgradeCount());
    for (auto& [id, level] : _levels) {
        if (!level) continue;
        int highest = GetMaxLevel(id);
        text += Format("  {0}: {1}{2}\n", id, level, highest > 0 ? "/" + std::to_string(highest) : "");
    }
    return text;
}
