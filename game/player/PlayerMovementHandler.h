// The physics of running: finds the ground, its slope and its height under the feet, lets the character fall, and
// brings it back to its place on the screen after it was pushed forward. The body itself knows no gravity.
#pragma once
#include "game/player/PlayerStateContext.h"

class PlayerMovementHandler {
public:
    explicit PlayerMovementHandler(PlayerStateContext& context) : _context(context) {}

    void OnFixedUpdate(float fixedDeltaTime);             // early in the physics step: finds the ground
    void ApplyXLockAndGravity(float fixedDeltaTime);      // late, after dash, slide and run-out: the next position
    bool IsOnSteepSlope() const { return _isOnSteepSlope; }
    void Push(float speed);                               // units per second along the road, fading
    void StopPush();
    float PushSpeed() const;                              // its current speed

    Event<> OnBecameGrounded, OnBecameAirborne;
    Event<Collider*> OnLandedOnCollider;                  // right after OnBecameGrounded, and when it runs onto other ground
    Event<> OnSteepSlopeEnter, OnSteepSlopeExit;

private:
    void RideOnGround();
    void CheckGround(float dt);
    float ScaledCheckRadius() const;
    void SetGrounded(Collider* ground);
    void SetAirborne();

    void DetectSlope();
    void UpdateSteepSlope(float angle, float spread, int hits);
    void EndSteepSlope();

    void SurgeAhead(float dt);
    void ReturnToTargetX(float dt);
    void ApplyGravity(float dt);
    void SnapToGround();
    std::optional<RayHit> GroundBelow(Vec2 from, float distance) const;
    std::optional<RayHit> SurfaceOver(Vec2 feet) const;   // that the feet have sunk below; none: they are too deep
    bool CameFromAbove(const RayHit& ground) const;

    PlayerStateContext& _context;
    Vec2 _feet;                                           // the ground-check point where the physics has it, not where it is drawn
    float _feetBefore = 0;                                // their height before moving ground carried them along
    float _slopeGroundGraceTimer = 0;                     // how long it still counts as grounded after running off a slope
    bool _wasOnSlopeWhenGrounded = false;
    bool _isOnSteepSlope = false;
    int _steepSlopeSteps = 0, _notSteepSlopeSteps = 0;
    float _returnToXVelocity = 0, _postDashGraceTimer = 0, _postDashBlendTimer = 0;
    bool _wasDashing = false;
    float _pushSpeed = 0, _pushTimer = 0, _pushedWorldSpeed = 0;
};
