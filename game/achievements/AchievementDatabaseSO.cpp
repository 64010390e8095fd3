/*
 * Keeps the achievements in four lists plus a single meta achievement, and flattens them for
 * callers who don't care about the mode. Lookup by id walks that flattened list, so it sees no
 * missing entries and comes to the meta achievement last.
 */
#include "game/achievements/AchievementDatabaseSO.h"
#include "engine/draw/sprite.h"
#include "game/economy/BaseRewardConfigSO.h"

ASSET(AchievementDefinitionSO)
ASSET(AchievementDatabaseSO)
void AchievementDefinitionSO::Describe(Fields& f) { FIELDS(id, nameKey, descriptionKey, icon, stat, threshold, reward, gpgAchievementId); }
void AchievementDatabaseSO::Describe(Fields& f) { FIELDS(levelRunAchievements, endlessAchievements, modifiersAchievements, secretAchievements, metaAchievement); }

void AchievementDefinitionSO::OnValidate() {
    // Must come before the description key, which builds on it: the id "first_run" gives
    // "ACHIEVEMENT_FIRST_RUN" and then "ACHIEVEMENT_FIRST_RUN_GOAL".
    if (nameKey.empty()) nameKey = "ACHIEVEMENT_" + ToUpper(id);
    if (descriptionKey.empty()) descriptionKey = nameKey + "_GOAL";
}

int AchievementDatabaseSO::Count() const {
    // Missing entries in the lists count too, so this can be more than the size of Definitions().
    // The meta achievement adds 1 if it is set.
    return int(levelRunAchievements.size() + endlessAchievements.size() + modifiersAchievements.size() + secretAchievements.size()) + bool(metaAchievement);
}

// Secret achievements and the meta one belong to no mode, so these lists don't include them.
const AchievementDatabaseSO::List* AchievementDatabaseSO::GetAchievements(GameMode mode) const {
    switch (mode) {
        case GameMode::LevelRun: return &levelRunAchievements;
        case GameMode::Modifiers: return &modifiersAchievements;
        case GameMode::Endless: return &endlessAchievements;
    }
    return nullptr;
}

std::vector<AchievementDefinitionSO*> AchievementDatabaseSO::Definitions() const {
    std::vector<AchievementDefinitionSO*> all;
    for (auto* list : {&levelRunAchievements, &endlessAchievements, &modifiersAchievements, &secretAchievements})
        for (auto& definition : *list) if (definition) all.push_back(definition.get());
    if (metaAchievement) all.push_back(metaAchievement.get());
    return all;
}

AchievementDefinitionSO* AchievementDatabaseSO::Get(const std::string& id) const {
    // An empty id is refused, or it would find the first achievement whose id is not filled in.
    // Upper and lower case matter here.
    if (!id.empty()) for (auto* definition : Definitions()) if (definition->id == id) return definition;
    return nullptr;
}
