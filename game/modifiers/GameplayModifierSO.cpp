#include "game/modifiers/GameplayModifierSO.h"
#include "game/core/ContentList.h"

ASSET(GameplayModifierSO)
void GameplayModifierSO::Describe(Fields& f) {
    FIELDS(id, nameKey, descriptionKey, icon, type, category, sentiment, impactStrength, valueMode, value, canStack, road, debugMin, debugMax, debugDefault);
}

ASSET(ModifierDatabaseSO)
void ModifierDatabaseSO::Describe(Fields& f) { FIELDS(modifiers); }

GameplayModifierSO* ModifierDatabaseSO::Get(GameplayModifierType type) const {
    for (auto& m : modifiers) if (m && m->type == type) return m.get();
    return nullptr;
}
GameplayModifierSO* ModifierDatabaseSO::Get(std::string_view id) const {
    for (auto& m : modifiers) if (m && m->id == id) return m.get();
    return nullptr;
}
std::vector<GameplayModifierSO*> ModifierDatabaseSO::ByCategory(ModifierCategory category) const {
    return PresentEntries(modifiers, [&](auto& m) { return m.category == category; });
}
std::vector<GameplayModifierSO*> ModifierDatabaseSO::BySentiment(ModifierSentiment sentiment) const {
    return PresentEntries(modifiers, [&](auto& m) { return m.sentiment == sentiment; });
}
std::vector<GameplayModifierSO*> ModifierDatabaseSO::ByValueMode(ValueCalculationMode mode) const {
    return PresentEntries(modifiers, [&](auto& m) { return m.valueMode == mode; });
}
