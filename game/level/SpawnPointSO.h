// What a spawn point may place: weighted item templates of one category.
#pragma once
#include "engine/scene/assets.h"
#include <optional>

class SpawnCategorySO : public Asset {
public:
    std::string displayName, description;
    Color gizmoColor{0, 1, 0, 1};
    const std::string& Key() const { return name; }       // spawn chances refer to this
    void OnValidate() override;
    void Describe(Fields& f);
};

struct SpawnOption {
    Ref<Template> prefab;
    int weight = 1;
    bool IsValid() const;                                 // true if the template is a level item
    void Describe(Fields& f);
};

class SpawnPointSO : public Asset {
public:
    Ref<SpawnCategorySO> category;
    std::vector<SpawnOption> options;

    bool IsValid() const { return category && HasValidOptions(); }
    bool HasValidOptions() const;
    const std::string& GetCategory() const;               // the key of the category, which may be empty
    Color GetGizmoColor() const;
    std::vector<Template*> GetAllPrefabs() const;         // the templates of the valid options
    int GetWeightForPrefab(const Template* prefab) const;
    Template* GetRandomPrefab(std::optional<int> seed = {}) const;
    void OnValidate() override;
    void Describe(Fields& f);
};
