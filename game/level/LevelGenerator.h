// Streams the level: keeps the road ahead of the camera filled with segments, moves them past the player, and returns those
// behind him to their pools.
#pragma once
#include "engine/base/event.h"
#include "game/level/SegmentSequenceController.h"

class Camera;
class CategorySpawnChancesSO;
class LevelConfigSO;
class LevelGeneratorConfigSO;
class LevelSegment;

class LevelGenerator : public Component {
public:
    static inline Ref<LevelGenerator> Instance;           // the generator of the current run

    // ---- for the run, level by level ----
    void Initialize(LevelGeneratorConfigSO* generatorConfig, LevelConfigSO* levelConfig, std::optional<int> randomSeed = {});
    void ResetLevel();                                    // restarts the level's content from its beginning
    void TriggerEndingSequences();
    void TrimSegmentsAheadOfPlayer(int keepAhead);        // removes all beyond the player's segment and the next `keepAhead`
    void SkipAhead(float distance);                       // moves the level on at once, without running through it
    void ForceForwardCoverage();                          // fills the road ahead at once
    Ref<CategorySpawnChancesSO> categoryChances;          // from the run's configuration
    void SetFreezeScrolling(bool frozen) { _freezeScrolling = frozen; }
    bool IsScrollFrozen() const { return _freezeScrolling; }
    void QueuePrioritySequence(SegmentSequenceSO* sequence) { if (_sequenceController) _sequenceController->PushPriority(sequence); }
    void QueueStartupSequence(SegmentSequenceSO* sequence) { if (_sequenceController) _sequenceController->EnqueueStartup(sequence); }

    Event<GameObject*> OnSegmentSpawned;                  // raised when a segment is placed and filled
    Event<GameObject*> OnSegmentRemoved;
    Event<> OnContentExhausted;                           // no segments were left, so the ending sequences have begun
    bool IsSpawningEndingSegment = false;                 // valid during OnSegmentSpawned

    // ---- the current segments ----
    struct SegmentData {
        Ref<GameObject> instance;
        Ref<LevelSegment> segment;                        // empty if the template has no such component
        Ref<Template> prefab;
        float endX;                                       // in the world
        float StartX() const;
        bool Holds(float x) const { return segment && std::min(StartX(), endX) <= x && x <= std::max(StartX(), endX); }
    };
    const std::vector<SegmentData>& SpawnedSegments() const { return _spawnedSegments; }   // from left to right
    int SpawnedSegmentCount() const { return int(_spawnedSegments.size()); }
    LevelSegment* GetSegmentForPosition(Vec3 worldPosition) const;   // the segment at this x, else the nearest one, or nullptr
    float LowestGround(float fromX, float toX) const;     // the lowest point of all ground between, and of the edges of a hole. Infinity where there is no road
    const std::string& GetPrefabName(const GameObject* instance) const;
    bool AreEndingSequencesActive() const { return _emptyOnlyAfterEnding && _sequenceController && _sequenceController->HasPriority(); }
    SegmentSequenceController* SequenceController() { return _sequenceController ? &*_sequenceController : nullptr; }
    LevelConfigSO* LevelConfig() const { return _levelConfig.get(); }
    LevelGeneratorConfigSO* GeneratorConfig() const { return _config.get(); }
    float LastSpawnedEndWorldX() const { return _lastSpawnedEndWorldX; }
    int MaxActiveSegmentsRuntime() const { return _maxActiveSegmentsRuntime; }
    float EffectiveAheadDistance() const;

    void Awake() override;
    void OnEnable() override;
    void Start() override;
    void Update() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);

private:
    // ---- the frame ----
    void UseCamera(Camera* announced);
    void RefreshView();
    void Scroll();
    void MoveBy(float distance);
    void CoverAhead();
    bool NeedsSegment() const;
    void DespawnBehind();

    // ---- placing and taking down ----
    void SpawnSegment();
    void PlaceEmptySegment();
    void Place(Template* prefab, bool ending);
    Vec3 NextStart() const;                               // the place where the last segment ends
    void Remove(size_t index);
    void PutParentBack();
    void LoadContent();

    Ref<LevelGeneratorConfigSO> _config;
    Ref<LevelConfigSO> _levelConfig;
    Ref<Camera> _camera;
    std::optional<SegmentSequenceController> _sequenceController;
    std::vector<SegmentData> _spawnedSegments;
    Ref<GameObject> _segmentsParent;                      // the parent of all segments, which moves them
    double _parentScrollOffset = 0;                       // the x of _segmentsParent is minus this
    float _lastSpawnedEndWorldX = 0;
    int _maxActiveSegmentsRuntime = 0;                    // 0: no limit
    bool _emptyOnlyAfterEnding = false, _freezeScrolling = false, _spawningEmptyFallback = false;
    float _cameraX = 0, _aheadDistance = 0;               // both belong to this frame
    Subscriptions _heard;
};
