#include "game/camera/CameraFollow.h"
#include "engine/base/time.h"

static constexpr float UsualSmoothTimeDown = 0.05f, UsualSmoothTimeUp = 0.2f;   // defaults, where the settings have 0
static constexpr float SmoothTimeBack = 0.25f, SmoothTimeForth = 0.6f;          // seconds in which the camera steps back for a high jump, and returns
static constexpr float RiseAhead = 0.15f;                 // seconds: at its speed, a target that rises gets about that much higher
static constexpr float FastestCorrection = 32;            // units per second: faster than any fall
static constexpr float PortalLeap = 1;                    // units: a target that moves this much farther in one frame than the fastest fall has come out of a portal
static constexpr float PortalEase = 0.15f;                // seconds in which the camera makes up for it

void CameraFollowSettingsSO::Describe(Fields& f) {
    FIELDS(smoothTimeDown, smoothTimeUp, smoothTimeUpOnGround, enableFallLookAhead, fallVelocityThreshold, maxFallLookAhead, fallLookAheadMultiplier,
           lookAheadSmoothTime, edgeMargin, edgeZone, roadMargin, highJumpMargin, farthest, useUnscaledTime);
}
ASSET(CameraFollowSettingsSO)

void CameraFollow::Describe(Fields& f) {
    FIELDS(settings, followEnabled, followTarget);
    SHOW(_lastFollowPos, _currentLookAheadY);
}
COMPONENT(CameraFollow)

void CameraFollow::InitializeAt(Vec3 position) {
    _lastFollowPos = position;
    _hasFollowPos = true;
    _velocity = _currentLookAheadY = _lookAheadVelocity = _edgeCorrection = _behind = _behindVelocity = 0;
    _lastTargetY = _lastGroundY = followTarget ? followTarget->Position().y : position.y;
}

void CameraFollow::SetFollowTarget(GameObject* target, bool snap, Vec3 currentCameraPosition) {
    followTarget = target;
    if (!target) return;
    if (snap) {
        if (!_hasFollowPos) InitializeAt(currentCameraPosition);
        _lastFollowPos.y = target->Position().y;
        _velocity = _currentLookAheadY = _lookAheadVelocity = _edgeCorrection = _behind = _behindVelocity = 0;
    }
    _lastTargetY = _lastGroundY = target->Position().y;
}

void CameraFollow::UpdateFollow(float dt, Vec3 currentCameraPosition, const Surroundings& around) {
    if (!_hasFollowPos) InitializeAt(currentCameraPosition);
    if (!settings) return;
    const CameraFollowSettingsSO& s = *settings;
    if (!(dt > 0)) dt = s.useUnscaledTime ? Time::unscaledDeltaTime : Time::deltaTime;
    if (!HasActiveFollow() || !(dt > 0)) return;

    float targetY = followTarget->Position().y;
    float targetVelocityY = (targetY - _lastTargetY) / dt;
    _lastTargetY = targetY;

    if (s.enableFallLookAhead) {
        bool falls = targetVelocityY < s.fallVelocityThreshold;
        float wanted = falls ? Clamp(targetVelocityY * s.fallLookAheadMultiplier, -s.maxFallLookAhead, 0.f) : 0;
        _currentLookAheadY = SmoothDamp(_currentLookAheadY, wanted, _lookAheadVelocity, s.lookAheadSmoothTime, Infinity, dt);
    } else _currentLookAheadY = 0;

    float wantedY = targetY + _currentLookAheadY, wantedDistance = 1;
    if (around.isOnGround) {
        _lastGroundY = targetY;
        _aboveRoad = std::max(targetY - around.roadBelow, 0.f);
    } else if (s.roadMargin > 0) {                        // it lands as high as before, unless the road goes down meanwhile
        const float landing = std::min(_lastGroundY, around.roadAhead + _aboveRoad);
        wantedY = std::min(wantedY, landing + around.viewBelow - s.roadMargin);
        const float height = targetY + std::max(targetVelocityY, 0.f) * RiseAhead - landing;
        if (s.highJumpMargin > 0) wantedDistance = Clamp((height + s.highJumpMargin) / (around.viewAbove + around.viewBelow) * _distance, 1.f, s.farthest);
    }
    _distance = SmoothDamp(_distance, wantedDistance, _distanceVelocity, wantedDistance > _distance ? SmoothTimeBack : SmoothTimeForth, Infinity, dt);
    bool down = wantedY < _lastFollowPos.y;
    float smoothTime = down ? s.smoothTimeDown : around.isOnGround && s.smoothTimeUpOnGround > 0 ? s.smoothTimeUpOnGround : s.smoothTimeUp;
    if (!(smoothTime > 0)) smoothTime = down ? UsualSmoothTimeDown : UsualSmoothTimeUp;
    _lastFollowPos.y = SmoothDamp(_lastFollowPos.y, wantedY, _velocity, smoothTime, Infinity, dt);

    const float correction = EdgeCorrection(targetY - _lastFollowPos.y, around);
    if (std::abs(targetVelocityY) * dt > PortalLeap + FastestCorrection * dt) _behind += std::exchange(_edgeCorrection, correction) - correction;
    _edgeCorrection = MoveTowards(_edgeCorrection, correction, FastestCorrection * dt);
    _behind = SmoothDamp(_behind, 0, _behindVelocity, PortalEase, Infinity, dt);
}

// Grows smoothly from the zone's beginning on, so that the target nears the margin ever more slowly.
float CameraFollow::EdgeCorrection(float ahead, const Surroundings& around) const {
    const float zone = settings->edgeZone, free = (ahead > 0 ? around.viewAbove : around.viewBelow) - settings->edgeMargin - zone;
    const float into = std::abs(ahead) - std::max(free, 0.f);
    if (!(zone > 0) || into <= 0) return 0;
    return std::copysign(into - zone * (1 - std::exp(-into / zone)), ahead);
}
