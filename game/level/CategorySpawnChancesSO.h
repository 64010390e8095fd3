// How often the spawn points of a category place anything at all.
#pragma once
#include "engine/scene/assets.h"

class CategorySpawnChancesSO : public Asset {
public:
    struct CategoryChance {
        std::string category;                             // the name of a SpawnCategorySO
        float chance = 1;
        void Describe(Fields& f);
    };
    std::vector<CategoryChance> categoryChances{{"Coins"}, {"Obstacles"}, {"PowerUps"}};

    float GetChance(const std::string& category) const;   // 1 for a category that isn't listed
    void Describe(Fields& f);
};
