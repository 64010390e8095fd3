#include "game/camera/SegmentZoomController.h"
#include "engine/scene/object.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"

void LevelSegmentCameraZoom::Describe(Fields& f) { FIELDS(zoomPercent, transitionDuration, transitionCurve); }
COMPONENT(LevelSegmentCameraZoom)

void SegmentZoomController::Tick(float deltaTime, GameObject* player, LevelGenerator* levelGenerator) {
    if (!player || !levelGenerator) return;
    LevelSegment* segment = levelGenerator->GetSegmentForPosition(player->Position());
    UpdateZoomSegment(segment ? segment->GetComponent<LevelSegmentCameraZoom>() : nullptr);
    UpdateTransition(deltaTime);
}

void SegmentZoomController::UpdateZoomSegment(LevelSegmentCameraZoom* zoom) {
    if (zoom ? _currentZoomSegment == zoom : !_inZoomSegment) return;   // outside zoom segments a forced transition goes on
    const LevelSegmentCameraZoom* decides = zoom ? zoom : _currentZoomSegment.get();   // null if destroyed with its level: defaults
    StartTransition(zoom ? zoom->GetTargetZ(_baseZ) : _baseZ, decides ? decides->transitionDuration : DefaultTransitionDuration,
                    decides ? decides->transitionCurve : Curve());
    _currentZoomSegment = zoom;
    _inZoomSegment = zoom != nullptr;
}

void SegmentZoomController::StartTransition(float targetZ, float duration, const Curve& curve) {
    _startZ = _currentZ;
    _targetZ = targetZ;
    _transitionDuration = std::max(duration, 0.01f);
    static const Curve usual = Curve::EaseInOut();
    _transitionCurve = curve.Empty() ? usual : curve;
    _transitionProgress = 0;
    _isTransitioning = true;
}

void SegmentZoomController::UpdateTransition(float deltaTime) {
    if (!_isTransitioning) return;
    _transitionProgress = std::min(1.f, _transitionProgress + deltaTime / _transitionDuration);
    _isTransitioning = _transitionProgress < 1;
    _currentZ = _isTransitioning ? Lerp(_startZ, _targetZ, Clamp01(_transitionCurve.Evaluate(_transitionProgress))) : _targetZ;
}

void SegmentZoomController::ForceZoom(float z, float duration, const Curve& curve) {
    _currentZoomSegment = nullptr;
    _inZoomSegment = false;
    StartTransition(z, duration, curve);
}

void SegmentZoomController::ResetToBase(float duration) { ForceZoom(_baseZ, duration); }

void SegmentZoomController::SetZoomImmediate(float z) {
    _targetZ = _currentZ = z;
    _isTransitioning = false;
}

void SegmentZoomController::SetBaseZ(float z) {
    _baseZ = z;
    if (!_isTransitioning && !_inZoomSegment) _currentZ = z;
}
