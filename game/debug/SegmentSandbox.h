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
    Ref<Template> segmentPrefab;                          // this segment is shown in the mode SinglePrefab
    int segmentCount = 1;                                 // the number of copies of segmentPrefab
    Ref<SegmentSequenceSO> sequenceSO;                    // this sequence is shown in the mode Sequence
    Ref<SegmentThemeSO> theme;                            // without one, each segment keeps its own
    bool autoFrameCamera = true;                          // shows all segments whenever they are placed
    float cameraPadding = 2;                              // units around what is shown
    bool enableCameraPan = true;                          // when off, no key and no mouse does anything
    float panSpeed = 10, zoomSpeed = 5;                   // panSpeed is in units per second, zoomSpeed counts for each step of the wheel
    float timeScale = 1;                                  // the game has this time scale as long as the sandbox stands
    bool verboseLog = false;
    Ref<GameObject> shooterTarget;                        // shooters aim at it. Without one, a point near the start is made
    Vec2 generatedShooterTargetOffset{-4, 2};

    void SpawnSegments();
    void ClearSegments();
    void FrameCamera();                                   // shows all segments
    void FocusSegment(int index);

    void Start() override;
    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    // ---- placing ----
    void SpawnSinglePrefab();
    void SpawnSequence();
    LevelSegment* SpawnOneSegment(const Template* prefab, float& xOffset, int index);   // returns nullptr if the template is no segment
    Vec3 GetNextSpawnPosition(const LevelSegment& segment, float xOffset) const;
    bool FitsBehindTheLast() const;                       // tells whether the last segment may follow the one before it, by their tags
    void EnsureShooterTarget();
    void InjectShooterTarget(GameObject* spawned);        // sets the target of all shooters in the object
    void HandleObjectSpawned(GameObject* spawned);
    void LogSegmentInfo(const LevelSegment& segment, int index) const;

    // ---- looking ----
    void MoveCamera(Vec2 drag);
    void HandleKeys();
    void ShowArea(Vec3 center, Vec3 size);
    void SetZoom(float zoom);

    std::vector<Ref<LevelSegment>> _spawnedSegments;
    Ref<Camera> _cam;
    bool _wasOrthographic = false;                        // how the game's camera was before the sandbox used it
    Ref<GameObject> _generatedShooterTarget;
    float _currentZoom = 0;                               // half of the height that is seen
    int _focusedSegmentIndex = -1;                        // -1 if none is in focus
    Vec2 _lastMouse;
};

// Marks a scene object that belongs to a test of segments.
class SegmentTestHelper final : public Component {};
