#include "game/level/background/BackgroundYFollow.h"
#include "engine/base/time.h"
#include "game/core/ViewEdges.h"

namespace { constexpr float UsualSmoothTime = 0.1f; }

void BackgroundYFollow::Awake() { _currentY = gameObject->Position().y; }

void BackgroundYFollow::OnEnable() {
    _velocity = 0;
    _fresh = true;
    if (FindTarget() && snapOnEnable) Snap();
}

bool BackgroundYFollow::FindTarget() {
    if (auto* camera = target ? nullptr : RunCamera()) target = camera->gameObject;
    return bool(target);
}

void BackgroundYFollow::LateUpdate() {
    if (!FindTarget()) return;
    if (std::exchange(_fresh, false) && snapOnEnable) return Snap();
    float cameraY = target->Position().y, goal = ComputeGoal(cameraY);
    if (std::abs(cameraY - _lastCameraY) < deadzone && std::abs(goal - _currentY) < deadzone) return;
    _lastCameraY = cameraY;
    if (matchCameraY || smoothTime <= 0) {
        _velocity = 0;
        return MoveTo(goal);
    }
    float time = goal < _currentY && smoothTimeDown > 0 ? smoothTimeDown : smoothTime;
    MoveTo(SmoothDamp(_currentY, goal, _velocity, time, Infinity, Time::deltaTime));
}

void BackgroundYFollow::Snap() {
    if (!target) return;
    _lastCameraY = target->Position().y;
    _velocity = 0;
    MoveTo(ComputeGoal(_lastCameraY));
}

void BackgroundYFollow::MoveTo(float y) {
    _currentY = y;
    Vec3 place = gameObject->Position();
    gameObject->SetPosition({place.x, y, place.z});
}

void BackgroundYFollow::SetTarget(GameObject* newTarget, bool snap) {
    target = newTarget;
    if (FindTarget() && snap) Snap();
}

void BackgroundYFollow::ApplyConfig(const BackgroundYFollowConfig& config) {
    parallax = config.parallax;
    yOffset = config.yOffset;
    snapOnEnable = config.snapOnEnable;
    matchCameraY = config.matchCameraY;
    smoothTime = config.lerpSpeed > 0 ? 1 / config.lerpSpeed : UsualSmoothTime;
    if (snapOnEnable) Snap();
}

void BackgroundYFollow::OnValidate() {
    smoothTime = std::max(0.f, smoothTime);
    smoothTimeDown = std::max(0.f, smoothTimeDown);
}

void BackgroundYFollowConfig::Describe(Fields& f) { FIELDS(matchCameraY, parallax, yOffset, lerpSpeed, snapOnEnable); }
void BackgroundYFollow::Describe(Fields& f) { FIELDS(matchCameraY, parallax, yOffset, smoothTime, smoothTimeDown, deadzone, snapOnEnable, target); }
COMPONENT(BackgroundYFollow)
