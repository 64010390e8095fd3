// Streams the level: keeps the stretch ahead of the camera filled with segments, moves them past the player and gives
// back to the pool what is left behind.
#pragma once
#include "engine/base/event.h"
#include "game/level/SegmentSequenceController.h"
#include "engine/scene/component.h"

class Camera;
class LevelConfigSO;
class LevelGeneratorConfigSO;
class LevelSegment;

class LevelGenerator : public Component {
public:
    struct SegmentData {                                  // one per live segment
        Ref<GameObject> instance;
        Ref<LevelSegment> segment;
        Ref<Template> prefab;                             // which pool it goes back to
        float endX;                                       // in the world
    };

    Event<GameObject*> OnSegmentSpawned;                  // placed, initialised and recorded
    Event<GameObject*> OnSegmentRemoved;
    Event<> OnContentExhausted;                           // the ending has been queued by itself

    void Initialize(LevelGeneratorConfigSO* generatorConfig, LevelConfigSO* levelConfig, std::optional<int> randomSeed = {});
    void ResetLevel();                                    // the level's content from its beginning
    void TriggerEndingSequences();
    void TrimSegmentsAheadOfPlayer(int keepAhead);        // all beyond the player's segment and `keepAhead` more
    void ForceForwardCoverage();

    GameObject* GetSegmentForPosition(Vec3 worldPosition) const;   // at this x, else the nearest, or nullptr
    void SetFreezeScrolling(bool frozen) { _freezeScrolling = frozen; }
    bool IsScrollFrozen() const { return _freezeScrolling; }
    void QueuePrioritySequence(SegmentSequenceSO* sequence);
    void QueueStartupSequence(SegmentSequenceSO* sequence);
    bool AreEndingSequencesActive() const { return _sequenceController && _sequenceController->HasPriority(); }
    bool IsSpawningEndingSegment = false;                 // for handlers of OnSegmentSpawned

    const std::vector<SegmentData>& SpawnedSegments() const { return _spawnedSegments; }   // from left to right
    int SpawnedSegmentCount() const { return int(_spawnedSegments.size()); }
    const std::string& GetPrefabName(GameObject* instance) const;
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
    void OnDisable() override;
    void Describe(Fields& f);

private:
    void ResolveCamera();
    void UseCamera(Camera* camera);
    void EnsureSegmentsParent();
    void LoadContent();
    bool CacheFrameValues();
    void Scroll();
    void CoverAhead();
    bool NeedsMoreAhead();
    void SpawnSegment();
    void PlaceTemplate(Template* prefab, bool ending);
    void PlaceInstance(Template* prefab);
    void PlaceEmpty();
    void Place(GameObject* instance, LevelSegment* segment, Template* prefab);
    Vec3 SpawnPosition(GameObject* instance, LevelSegment* segment);
    void DespawnBehind();
    float CameraLeftEdge() const;
    void ReturnToPool(const SegmentData& data);

    Ref<LevelGeneratorConfigSO> _config;
    Ref<LevelConfigSO> _levelConfig;
    Ref<Camera> _mainCamera;
    std::optional<SegmentSequenceController> _sequenceController;
    std::vector<SegmentData> _spawnedSegments;
    Ref<GameObject> _segmentsParent;
    double _parentScrollOffset = 0;                       // the parent always stands at minus this
    float _lastSpawnedEndWorldX = 0;
    bool _emptyOnlyAfterEnding = false, _freezeScrolling = false, _spawningEmptyFallback = false;
    int _maxActiveSegmentsRuntime = 0;
    float _cachedMoveSpeed = 0, _cachedCameraX = 0, _cachedAheadDistance = 0;
};
