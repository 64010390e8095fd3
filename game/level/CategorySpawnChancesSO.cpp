#include "game/level/CategorySpawnChancesSO.h"

float CategorySpawnChancesSO::GetChance(const std::string& category) const {
    for (auto& row : categoryChances) if (row.category == category) return row.chance;
    return 1;
}

ASSET(CategorySpawnChancesSO)
void CategorySpawnChancesSO::CategoryChance::Describe(Fields& f) { FIELDS(category, chance); }
void CategorySpawnChancesSO::Describe(Fields& f) { FIELDS(categoryChances); }
