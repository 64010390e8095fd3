#include "game/platforms/MovingPlatform.h"
#include "engine/base/time.h"
#include "game/level/ObjectMover.h"

Vec3 MovingPlatformBase::GetDeltaMovement() {
    Vec3 now = gameObject->LocalPosition();
    return now - std::exchange(_lastPosition, now);
}

void MovingPlatformBase::Follow(const ObjectMovement& path, Vec3 center) {
    MovingPlatformBase::Initialize();
    gameObject->GetOrAddComponent<ObjectMover>()->Initialize(path, center, false);   // false: the modifier for the speed of enemies doesn't apply
    _lastPosition = gameObject->LocalPosition();
}

void MovingPlatformLinear::Initialize() {
    ObjectMovement path;
    path.linearPointA = pointA;
    path.linearPointB = pointB;
    path.linearSpeed = speed;
    path.linearStartPhase = startPhase;
    Follow(path);
}

void MovingPlatformCircular::Initialize() {
    ObjectMovement path;
    path.pattern = MovementPattern::Circular;
    path.circularRadius = radius;
    path.circularAngularSpeed = angularSpeed;
    path.circularStartPhase = startPhase;
    Follow(path, center);
}

void RotatingPlatform::Initialize() {
    _startAngle = _angle = gameObject->LocalRotation().AngleZ();
    _direction = 1;
}

void RotatingPlatform::Update() {
    _angle += rotationSpeed * float(_direction) * (unscaledTime ? Time::unscaledDeltaTime : Time::deltaTime);
    if (pingPongAngle > 0 && std::abs(_angle - _startAngle) > pingPongAngle) {
        _direction = -_direction;
        _angle = Clamp(_angle, _startAngle - pingPongAngle, _startAngle + pingPongAngle);
    }
    gameObject->SetLocalRotation(Quat::Angle(_angle));
}

COMPONENT(MovingPlatformLinear)
COMPONENT(MovingPlatformCircular)
COMPONENT(RotatingPlatform)
void MovingPlatformLinear::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(pointA, pointB, speed, startPhase);
    f["startPhase"].Range(0, 1);
}
void MovingPlatformCircular::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(center, radius, angularSpeed, startPhase);
}
void RotatingPlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(rotationSpeed, unscaledTime, pingPongAngle);
    SHOW(_angle);
}
