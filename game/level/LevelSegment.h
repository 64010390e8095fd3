// A prepared piece of level: a ground line with gaps, and the points that its spawner fills with items.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/level/GapData.h"
#include "game/level/SpawnPointData.h"

class Collider;
class LevelSegmentSpawner;
class SegmentGroundMesh;
class SegmentTagSO;
class Template;

class LevelSegment : public Component {
public:
    // ---- authored, in the segment's own space: x to the right, y up ----
    Ref<SegmentTagSO> segmentTag;
    float minDifficulty = 0, maxDifficulty = 3;           // the run's difficulties in which the mixed pool may choose it
    std::vector<Ref<SegmentTagSO>> cannotFollowTags, cannotBeFollowedByTags;
    Vec2 startPoint{-10, 0}, endPoint{10, 0};             // of the ground line; the next segment starts at its end
    float groundColliderDepth = 2;
    std::vector<GapData> gaps;
    std::vector<SpawnPointData> spawnPoints;

    Event<GameObject*> OnObjectSpawned, OnObjectDespawned;
    Event<> OnSegmentInitialized;

    // ---- the life of a placed segment ----
    void Initialize();                                    // after it has been put in its place
    void OnRecycled();                                    // gives back all that it placed
    void ClearSpawnedObjects();
    void ApplyTheme();
    LevelSegmentSpawner* Spawner() const { return _spawner.get(); }

    // ---- geometry ----
    float Length() const { return std::abs(endPoint.x - startPoint.x); }
    Vec3 GetStartPosition() const;                        // in the world
    Vec3 GetEndPosition() const;
    Vec3 GetCenterPosition() const;
    float GetYAtX(float worldX) const;                    // the ground line's height
    float GetLocalYAtX(float localX) const;
    Bounds CalculateBounds() const;                       // in the segment's space

    // ---- ground ----
    Collider* GroundCollider() const { return _groundCollider.get(); }   // the first piece
    std::vector<GapData> GetSortedValidGaps() const;
    bool IsInGap(float localX) const;
    GapData& AddGap(float startX, float endX);
    bool RemoveGapAt(int index);
    void ClearAllGaps();
    void UpdateGroundCollider();
    void RefreshAllGroundComponents();

    // ---- what may stand next to what ----
    bool CanFollow(const LevelSegment* previous) const;
    static bool CanFollow(const Template* previous, const Template* candidate);
    const std::string& GroupTag() const;                  // the tag's name, or empty

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);

private:
    void EnsureComponents();
    void RelaySpawned(GameObject* object) { OnObjectSpawned(object); }
    void RelayDespawned(GameObject* object) { OnObjectDespawned(object); }
    Ref<LevelSegmentSpawner> _spawner;
    Ref<Collider> _groundCollider;
};
