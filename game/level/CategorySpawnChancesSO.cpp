#include "game/level/CategorySpawnChancesSO.h"
#include "game/core/DebugModifier.h"

float CategorySpawnChancesSO::GetChance(const std::string& category) const {
    auto& overrides = DebugModifier::Instance().CategoryChanceModifiers;
    if (auto found = overrides.find(category); found != overrides.end()) return found->second;
    for (auto& row : categoryChances) if (row.category == category) return row.chance;
    return 1;
}

ASSET(CategorySpawnChancesSO)
void CategorySpawnChancesSO::CategoryChance::Describe(Fields& f) { FIELDS(category, chance); }
void CategorySpawnChancesSO::Describe(Fields& f) { FIELDS(categoryChances); }
