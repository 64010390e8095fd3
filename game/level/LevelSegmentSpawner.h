// Fills a segment's spawn points with pooled items, and gives them back.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class CategorySpawnChancesSO;
class LevelSegment;
class SpawnPointSO;
struct SpawnPattern;
struct SpawnPointData;

class LevelSegmentSpawner : public Component {
public:
    Event<GameObject*> OnObjectSpawned, OnObjectDespawned;   // one call for each item

    void Initialize(LevelSegment* segment);
    void SpawnAll();
    void ClearSpawnedObjects();
    int SpawnedCount() const { return int(_spawnedObjects.size()); }
    void Awake() override;

private:
    struct SpawnedObjectInfo { Ref<const Template> prefab; Ref<GameObject> instance; };
    void SpawnPrefabsAtPoint(const SpawnPointData& point, std::optional<int> globalSeed, const CategorySpawnChancesSO* chances);
    static bool ShouldSpawnPattern(const SpawnPointSO& config, const CategorySpawnChancesSO* chances);
    int GetPatternSeed(const SpawnPointData& point) const;
    GameObject* SpawnSingleItem(const Template* prefab, Vec3 position, const Quat& rotation, GameObject* parent);

    Ref<LevelSegment> _segment;
    std::vector<SpawnedObjectInfo> _spawnedObjects;       // in the order of their placing
};
