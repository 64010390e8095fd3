// Owns the camera's distance to the world: at rest, closer inside segments that ask for it, or wherever it is sent.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class LevelGenerator;

// On a level segment: brings the camera closer while the player is inside.
class LevelSegmentCameraZoom : public Component {
public:
    float zoomPercent = 20;                               // negative: farther away
    float transitionDuration = 0.5f;
    Curve transitionCurve = Curve::EaseInOut();
    float GetTargetZ(float baseZ) const { return (1 - zoomPercent / 100) * baseZ; }
    void Describe(Fields& f);
};

class SegmentZoomController {
public:
    static constexpr float DefaultCameraZ = -10, DefaultTransitionDuration = 0.4f;
    explicit SegmentZoomController(float baseZ = DefaultCameraZ) : _baseZ(baseZ), _targetZ(baseZ), _currentZ(baseZ) {}

    void Tick(float deltaTime, GameObject* player, LevelGenerator* levelGenerator);
    void ForceZoom(float z, float duration, const Curve& curve = Curve());
    void ResetToBase(float duration = DefaultTransitionDuration);
    void SetZoomImmediate(float z);
    void SetBaseZ(float z);

    float CurrentZ() const { return _currentZ; }
    float TargetZ() const { return _targetZ; }            // where it is going, or the same as CurrentZ
    LevelSegmentCameraZoom* CurrentZoomSegment() const { return _currentZoomSegment.get(); }   // the segment in which the player is, or nullptr
    bool IsTransitioning() const { return _isTransitioning; }
private:
    void UpdateZoomSegment(LevelSegmentCameraZoom* zoom);
    void UpdateTransition(float deltaTime);
    void StartTransition(float targetZ, float duration, const Curve& curve);

    Ref<LevelSegmentCameraZoom> _currentZoomSegment;
    bool _inZoomSegment = false;
    float _baseZ, _targetZ, _currentZ, _startZ = 0;
    float _transitionProgress = 0, _transitionDuration = DefaultTransitionDuration;
    Curve _transitionCurve;
    bool _isTransitioning = false;
};
