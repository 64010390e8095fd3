#include "game/economy/UpgradeDefinitionSO.h"
#include "game/core/ContentList.h"
#include "game/core/calls.h"

ASSET(UpgradeDefinitionSO)
ASSET(UpgradeCatalogSO)
void UpgradeDefinitionSO::Describe(Fields& f) { FIELDS(upgradeId, maxLevel, maxEffect, scalingCurve, effectKey); }
void UpgradeCatalogSO::Describe(Fields& f) { FIELDS(items); }

static constexpr int LevelsOfUnlimited = 10;              // the number of levels over which an endless upgrade spreads its effect
static int EffectiveLevels(const UpgradeDefinitionSO& upgrade) { return upgrade.IsUnlimited() ? LevelsOfUnlimited : upgrade.maxLevel; }

std::string UpgradeDefinitionSO::Normalize(std::string_view id) { return ToLower(Trim(id)); }

void UpgradeDefinitionSO::OnValidate() {
    upgradeId = Trim(upgradeId);
    maxLevel = std::max(maxLevel, 0);
}

float UpgradeDefinitionSO::EffectPerLevel() const { return maxEffect / float(EffectiveLevels(*this)); }

float UpgradeDefinitionSO::GetEffectValue(int level) const {
    if (level <= 0) return 0;
    float share = std::min(float(level) / float(EffectiveLevels(*this)), 1.f);
    return maxEffect * (scalingCurve.Empty() ? share : scalingCurve.Evaluate(share));
}

std::string UpgradeDefinitionSO::EffectInWords(int levels) const {
    return effectKey.empty() ? "" : LocalizeFormat(effectKey, EffectPerLevel() * float(levels));
}

UpgradeDefinitionSO* UpgradeCatalogSO::GetById(std::string_view upgradeId) const { return FindEntry(items, &UpgradeDefinitionSO::upgradeId, Trim(upgradeId)); }
UpgradeDefinitionSO* UpgradeCatalogSO::GetByIndex(int index) const { return EntryAt(items, index); }
int UpgradeCatalogSO::GetIndex(std::string_view upgradeId) const { return IndexOfEntry(items, &UpgradeDefinitionSO::upgradeId, upgradeId); }
std::vector<UpgradeDefinitionSO*> UpgradeCatalogSO::Items() const { return PresentEntries(items); }
std::vector<UpgradeDefinitionSO*> UpgradeCatalogSO::GetCapped() const { return PresentEntries(items, [](auto& u) { return !u.IsUnlimited(); }); }
std::vector<UpgradeDefinitionSO*> UpgradeCatalogSO::GetUnlimited() const { return PresentEntries(items, &UpgradeDefinitionSO::IsUnlimited); }
