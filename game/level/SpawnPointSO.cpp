#include "game/level/SpawnPointSO.h"
#include "engine/base/random.h"
#include "game/core/LevelItemBase.h"
#include "game/core/Logger.h"

void SpawnCategorySO::OnValidate() { if (displayName.empty()) displayName = name; }

bool SpawnOption::IsValid() const { return prefab && prefab->Get<LevelItemBase>(); }

bool SpawnPointSO::HasValidOptions() const { return std::any_of(options.begin(), options.end(), [](auto& o) { return o.IsValid(); }); }

const std::string& SpawnPointSO::GetCategory() const {
    static const std::string none;
    return category ? category->Key() : none;
}

Color SpawnPointSO::GetGizmoColor() const { return category ? category->gizmoColor : Color{1, 0, 0, 1}; }

std::vector<Template*> SpawnPointSO::GetAllPrefabs() const {
    std::vector<Template*> prefabs;
    for (auto& option : options) if (option.IsValid()) prefabs.push_back(option.prefab.get());
    return prefabs;
}

int SpawnPointSO::GetWeightForPrefab(const Template* prefab) const {
    for (auto& option : options) if (option.prefab == prefab && option.IsValid()) return option.weight;
    return 0;
}

Template* SpawnPointSO::GetRandomPrefab(std::optional<int> seed) const {
    int total = 0;
    for (auto& option : options) if (option.IsValid()) total += std::max(0, option.weight);
    if (total <= 0) return nullptr;
    int roll = seed ? SeededRandom(*seed).Next(total) : Random::Range(0, total);
    for (auto& option : options) if (option.IsValid() && option.weight > 0 && (roll -= option.weight) < 0) return option.prefab.get();
    return nullptr;
}

void SpawnPointSO::OnValidate() {
    if (!category) Logger::LogWarning("[SpawnPointSO] '" + name + "' is missing required Category!", Tags::Debug);
}

ASSET(SpawnCategorySO)
ASSET(SpawnPointSO)
void SpawnCategorySO::Describe(Fields& f) { FIELDS(displayName, description, gizmoColor); }
void SpawnOption::Describe(Fields& f) { FIELDS(prefab, weight); }
void SpawnPointSO::Describe(Fields& f) { FIELDS(category, options); }
