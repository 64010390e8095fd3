// The physics of running: finds the ground, its slope and its height under the feet, lets the character fall, and
// brings it back to its place on the screen after it was pushed forward. The body itself knows no gravity.
#pragma once
#include "game/player/PlayerStateContext.h"

class PlayerMovementHandler {
public:
    explicit PlayerMovementHandler(PlayerStateContext& context) : _context(context) {}

    void OnFixedUpdate(float fixedDeltaTime);             // runs early in the physics step, and finds the ground
    void ApplyXLockAndGravity(float fixedDeltaTime);      // runs after dash, slide and run-out, and sets the next position
    bool IsOnSteepSlope() const { return _isOnSteepSlope; }
    void Push(float speed);                               // adds a speed along the road, in units per second, which fades
    void StopPush();
    float PushSpeed() const;                              // the present speed of a push

    Event<> OnBecameGrounded, OnBecameAirborne;
    Event<Collider*> OnLandedOnCollider;                  // raised right after OnBecameGrounded, and when the character runs onto other ground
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
    std::optional<RayHit> SurfaceOver(Vec2 feet) const;   // the surface below which the feet have sunk. Empty if they are too deep
    std::optional<RayHit> GroundAt(Vec2 feet, float up, float distance) const;   // up: where the search begins, above the feet
    bool CameFromAbove(const RayHit& ground) const;

    PlayerStateContext& _context;
    Vec2 _feet;                                           // the ground-check point where the physics has it, not where it is drawn
    float _feetBefore = 0;                                // the height of the feet before moving ground carried them along
    float _slopeGroundGraceTimer = 0;                     // how long the character still counts as grounded after running off a slope
    bool _wasOnSlopeWhenGrounded = false;
    bool _isOnSteepSlope = false;
    int _steepSlopeSteps = 0, _notSteepSlopeSteps = 0;
    float _returnToXVelocity = 0, _postDashGraceTimer = 0, _postDashBlendTimer = 0;
    bool _wasDashing = false;
    float _pushSpeed = 0, _pushTimer = 0, _pushedWorldSpeed = 0;
};
