// Fills a segment's spawn points with pooled items, and gives them back.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class CategorySpawnChancesSO;
class LevelSegment;
class SpawnPointSO;
class Template;
struct SpawnOption;
struct SpawnPattern;
struct SpawnPointData;

class LevelSegmentSpawner : public Component {
public:
    Event<GameObject*> OnObjectSpawned, OnObjectDespawned;

    void Initialize(LevelSegment* segment);
    void SpawnAll();
    void ClearSpawnedObjects();
    int SpawnedCount() const { return int(_spawnedObjects.size()); }
    void Describe(Fields& f);

private:
    struct SpawnedObjectInfo { Ref<Template> prefab; Ref<GameObject> instance; };
    Ref<LevelSegment> _segment;
    std::vector<SpawnedObjectInfo> _spawnedObjects;
};
