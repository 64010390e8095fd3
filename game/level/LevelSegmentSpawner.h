// Fills a segment's spawn points with pooled items, and gives them back.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class LevelSegment;
class SpawnPointSO;
class SpawnThemeProfileSO;
struct SpawnPattern;
struct SpawnPointData;

// The chance that a spawn point places anything, by category.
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

// Marks the point of an item that lies on the spawn position, when that isn't the item's own origin.
class SpawnAnchor : public Component {};

class LevelSegmentSpawner : public Component {
public:
    Ref<CategorySpawnChancesSO> categoryChances;          // the level generator sets these for the run. Without them, everything is spawned
    Ref<SpawnThemeProfileSO> themeProfile;                // the level's look for its items
    Event<GameObject*> OnObjectSpawned, OnObjectDespawned;   // one call for each item

    void Initialize(LevelSegment* segment);
    void SpawnAll();
    void ClearSpawnedObjects();
    void ClearSpawnedObjects(const GameObject& carrier);  // only those on it, such as a platform's
    int SpawnedCount() const { return int(_spawnedObjects.size()); }
    void Awake() override;

private:
    struct SpawnedObjectInfo { Ref<const Template> prefab; Ref<GameObject> instance; };
    void SpawnPrefabsAtPoint(const SpawnPointData& point, std::optional<int> globalSeed);
    bool ShouldSpawnPattern(const SpawnPointSO& config, int seed) const;
    int GetPatternSeed(const SpawnPointData& point) const;
    GameObject* SpawnSingleItem(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent);

    Ref<LevelSegment> _segment;
    std::vector<SpawnedObjectInfo> _spawnedObjects;       // in the order of their placing
};
