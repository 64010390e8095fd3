// Platforms that move to and fro, move in circles, or turn. They carry the player who stands on them. Switched off and on, they start
// anew from where they were put.
#pragma once
#include "engine/scene/object.h"
#include "game/level/PlatformBase.h"

struct ObjectMovement;

class MovingPlatformBase : public PlatformBase {
public:
    Vec3 GetDeltaMovement();                              // how far it moved in local space since the last call or the last Initialize
    void Initialize() override { _start = _lastPosition = gameObject->LocalPosition(); }
    void OnDisable() override { gameObject->SetLocalPosition(_start); }
    void LateUpdate() override { _lastPosition = gameObject->LocalPosition(); }
protected:
    void Follow(const ObjectMovement& path, Vec3 center = {});
private:
    Vec3 _start, _lastPosition;
};

class MovingPlatformLinear final : public MovingPlatformBase {
public:
    Vec3 pointA, pointB;                                  // both are relative to its start position
    float speed = 2;                                      // units per second
    float startPhase = 0;                                 // share of a full cycle
    void Initialize() override;
    void Describe(Fields& f);
};

class MovingPlatformCircular final : public MovingPlatformBase {
public:
    Vec3 center;                                          // the offset from its start position
    float radius = 2;
    float angularSpeed = 90;                              // degrees per second, counterclockwise
    float startPhase = 0;                                 // turns at the start
    void Initialize() override;
    void Describe(Fields& f);
};

// Spins, or swings to both sides of its start rotation.
class RotatingPlatform final : public PlatformBase {
public:
    float rotationSpeed = 90;                             // degrees per second
    bool unscaledTime = false;
    float pingPongAngle = 0;                              // with 0, the platform spins

    void Initialize() override;
    void Update() override;
    void OnDisable() override { gameObject->SetLocalRotation(Quat::Angle(_startAngle)); }
    void Describe(Fields& f);
private:
    float _angle = 0, _startAngle = 0;                    // degrees
    int _direction = 1;
};
