// Shows segments without a run: one several times, or a sequence, joined as the level would join them, with all that stands on
// them. Keys and mouse control the camera: WASD or the arrows and the middle button move it, the wheel zooms, N and P go from segment
// to segment, F shows all, R respawns everything.
#pragma once
#include "engine/scene/assets.h"

class Camera;
class LevelSegment;
class SegmentSequenceSO;
class SegmentThemeSO;

ENUM(SpawnMode, SinglePrefab, Sequence)

class SegmentSandbox final : public Component {
public:
    SpawnMode spawnMode = SpawnMode::SinglePrefab;
    Ref<Template> segmentPrefab;                          // SinglePrefab,
    int segmentCount = 1;                                 // so many times
    Ref<SegmentSequenceSO> sequenceSO;                    // Sequence
    Ref<SegmentThemeSO> theme;                            // none: that of each segment
    bool autoFrameCamera = true;                          // shows all whenever they are placed
    float cameraPadding = 2;                              // units around what is shown
    bool enableCameraPan = true;                          // off: no key and no mouse does anything
    float panSpeed = 10, zoomSpeed = 5;                   // units per second; zoom per step of the wheel
    float timeScale = 1;                                  // of the game, as long as the sandbox stands
    bool verboseLog = false;
    Ref<GameObject> shooterTarget;                        // what shooters aim at; none: a point near the start is made
    Vec2 generatedShooterTargetOffset{-4, 2};

    void SpawnSegments();
    void ClearSegments();
    void FrameCamera();                                   // on all segments
    void FocusSegment(int index);

    void Start() override;
    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    // ---- placing ----
    void SpawnSinglePrefab();
    void SpawnSequence();
    LevelSegment* SpawnOneSegment(const Template* prefab, float& xOffset, int index);   // nullptr: it isn't a segment
    Vec3 GetNextSpawnPosition(const LevelSegment& segment, float xOffset) const;
    bool FitsBehindTheLast() const;                       // whether the last segment may follow the one before it, by their tags
    void EnsureShooterTarget();
    void InjectShooterTarget(GameObject* spawned);        // into all shooters in it
    void HandleObjectSpawned(GameObject* spawned);
    void LogSegmentInfo(const LevelSegment& segment, int index) const;

    // ---- looking ----
    void MoveCamera(Vec2 drag);
    void HandleKeys();
    void ShowArea(Vec3 center, Vec3 size);
    void SetZoom(float zoom);

    std::vector<Ref<LevelSegment>> _spawnedSegments;
    Ref<Camera> _cam;
    bool _wasOrthographic = false;                        // the game's camera, before the sandbox used it
    Ref<GameObject> _generatedShooterTarget;
    float _currentZoom = 0;                               // half of the height that is seen
    int _focusedSegmentIndex = -1;                        // none: -1
    Vec2 _lastMouse;
};

// Marks a scene object that belongs to a test of segments.
class SegmentTestHelper final : public Component {};
