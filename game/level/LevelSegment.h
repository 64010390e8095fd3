// A prepared piece of level: a ground line with gaps, and the points that its spawner fills with items.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "game/core/IPoolable.h"
#include "game/level/PlatformData.h"
#include "game/level/SpawnPointData.h"

class LevelSegment;
class LevelSegmentSpawner;
class PolygonCollider;
class SegmentTagSO;
class SegmentThemeSO;

// A hole in a segment's ground. Its edges may be given in either order.
struct GapData {
    float startX = 0, endX = 2;                           // in the segment's space
    bool useCustomY = false;                              // the edges are at startY and endY instead of on the ground line
    float startY = 0, endY = 0;

    float Left() const { return std::min(startX, endX); }
    float Right() const { return std::max(startX, endX); }
    float Width() const { return Right() - Left(); }
    float CenterX() const { return (startX + endX) / 2; }
    bool IsValid() const { return Width() > 0.01f; }
    bool ContainsX(float x) const { return Left() <= x && x <= Right(); }
    bool Overlaps(const GapData& other) const { return Right() > other.Left() && Left() < other.Right(); }
    float GetStartY(const LevelSegment& segment) const;
    float GetEndY(const LevelSegment& segment) const;
    float GetYAtX(float x, const LevelSegment& segment) const;
    Vec3 GetWorldCenter(const LevelSegment& segment) const;
    void CopyYFromSegment(const LevelSegment& segment);
    static Color GizmoColor();                            // for developers; white in the player's game
    void Describe(Fields& f);
};

class LevelSegment : public Component, public IPoolable {
public:
    // ---- authored, in the segment's own space: x to the right, y up ----
    Ref<SegmentTagSO> segmentTag;
    float minDifficulty = 0, maxDifficulty = 3;           // range of the run's difficulty in which the mixed pool may choose it
    std::vector<Ref<SegmentTagSO>> cannotFollowTags, cannotBeFollowedByTags;
    Vec2 startPoint{-10, 0}, endPoint{10, 0};             // ends of the ground line; the next segment starts at endPoint
    float groundColliderDepth = 2;
    Ref<SegmentThemeSO> segmentTheme;                     // the segment's look outside a run
    std::vector<GapData> gaps;
    std::vector<PlatformData> platforms;
    std::vector<SpawnPointData> spawnPoints;

    Event<GameObject*> OnObjectSpawned, OnObjectDespawned;
    Event<> OnSegmentInitialized;

    // ---- the life of a placed segment ----
    void Initialize() { Initialize(segmentTheme.get()); } // has to be called once the segment is positioned
    void Initialize(const SegmentThemeSO* levelTheme);    // in a run, gets the level's look, which may be missing
    void OnRecycled();                                    // returns everything that the segment has spawned
    void OnSpawn() override { OnRecycled(); }
    void OnDespawn() override { OnRecycled(); }
    void ClearSpawnedObjects();
    LevelSegmentSpawner* Spawner() const { return _spawner.get(); }
    void Adopt(GameObject* guest);                        // attaches an object created in the run: it scrolls along, and is removed on recycling

    // ---- its look ----
    const SegmentThemeSO* GetEffectiveTheme() const { return _theme.get(); }
    void ApplyTheme();
    void RefreshThemeVisuals();                           // has to be called after a change to the theme

    // ---- platforms: one that changes is made anew, without the items that stood on it ----
    void SpawnPlatforms();
    GameObject* SpawnPlatform(PlatformData& platform);    // nullptr when it has no template
    void ClearPlatforms();
    void RefreshPlatforms() { SpawnPlatforms(); }
    PlatformData& AddPlatform(Vec2 localPosition, PlatformConfigSO* config);
    void UpdatePlatformConfig(int index, PlatformConfigSO* config);
    void UpdatePlatformWidth(int index, float width);
    bool RemovePlatformAt(int index);

    // ---- geometry ----
    float Length() const { return std::abs(endPoint.x - startPoint.x); }
    Vec3 GetStartPosition() const { return gameObject->ToWorld(startPoint); }
    Vec3 GetEndPosition() const { return gameObject->ToWorld(endPoint); }
    Vec3 GetCenterPosition() const { return gameObject->ToWorld((startPoint + endPoint) / 2); }
    float GetYAtX(float worldX) const;                    // the height of the ground line, which is level beyond its ends
    float GetLocalYAtX(float localX) const;
    float GetFootingY(float worldX) const;                // the height of the ground itself. In a gap, it is that of the lower edge
    float LowestFootingY(float fromX, float toX) const;
    Vec3 PlaceInWorld(Vec2 local, bool relativeToGround) const;   // relativeToGround: y counts from the ground line
    float SlopeAngle() const;                             // the angle of the ground line, in degrees
    Bounds CalculateBounds() const;                       // in the segment's space

    // ---- ground ----
    struct GroundPiece { Vec2 left, right; };             // a solid stretch of the ground line
    void GetGroundPieces(std::vector<GroundPiece>& into) const;
    void GetSortedValidGaps(std::vector<GapData>& into) const;
    bool IsInGap(float localX) const;
    PolygonCollider* GroundCollider() const { return _groundCollider.get(); }   // the collider of the first piece of ground
    GapData& AddGap(float startX, float endX);
    bool RemoveGapAt(int index);
    void ClearAllGaps();
    void RefreshAllGroundComponents();                    // has to be called after the ground's fields have changed

    // ---- which segments may follow each other ----
    bool CanFollow(const LevelSegment* previous) const;
    static bool CanFollow(const Template* previous, const Template* candidate);
    const std::string& GroupTag() const;                  // the tag's name, which may be empty

    void OnValidate() override { for (SpawnPointData& point : spawnPoints) point.OnValidate(); }
    void Awake() override;
    void OnEnable() override;
    void Describe(Fields& f);

private:
    void RemovePreviewObjects();
    void RemovePlatform(PlatformData& platform);
    void UpdateGroundCollider();
    void RelaySpawned(GameObject* object) { OnObjectSpawned(object); }
    void RelayDespawned(GameObject* object) { OnObjectDespawned(object); }

    Ref<LevelSegmentSpawner> _spawner;
    std::vector<Ref<GameObject>> _guests;
    Ref<const SegmentThemeSO> _theme;
    Ref<PolygonCollider> _groundCollider;
};
