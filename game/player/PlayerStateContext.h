// What the parts of the player controller share. Rules that move the character only write down where it should go;
// each builds on the ones before it, and the body is moved once at the end of the physics step.
#pragma once
#include "engine/physics/physics.h"
#include "game/core/IPlayerController.h"
#include "game/player/ICharacterRuntimeView.h"
#include "game/player/PlayerPhysicsConfigSO.h"
#include "game/player/PlayerVfxController.h"

struct PlayerStateContext {
    // ---- set once, when the controller is created ----
    IPlayerController* Controller = nullptr;
    Ref<Body> Rigidbody;
    Ref<GameObject> GroundCheck;                          // a point at the feet
    Ref<ICharacterRuntimeView> View;                      // this and VfxController may be null
    Ref<PlayerVfxController> VfxController;
    LayerMask GroundLayerMask;
    float TargetX = 0;                                    // the place to which the character returns
    Ref<PlayerPhysicsConfigSO> PhysicsConfig;
    const PlayerPhysicsConfigSO& Config() const;          // without an asset: its defaults

    // ---- how the character stands ----
    PlayerState CurrentState = PlayerState::Running;
    float VelocityY = 0;                                  // units per second, up
    float FallSpeed = 0;                                  // units per second, down, in the last step. A landing still finds it here
    bool IsGrounded = false;
    Ref<Collider> LastGroundCollider;
    float GravityFactor = 1;                              // the ground sets this. A jump off it keeps the factor
    bool IsOnSlope = false, IsSlopeUphill = false;
    float CurrentSlopeAngle = 0;                          // degrees
    bool IsDashing = false, WasGroundedAtDashStart = false;
    bool IsRunOutActive = false;
    bool IsReturningToTargetX = false;
    bool StandsIdle = false;                              // true while the character stands still, until the player has control again

    // ---- where it goes in this physics step ----
    void SetPendingPositionX(float x);
    void SetPendingPositionY(float y);
    void ClearPendingPosition() { HasPendingMovePos = false; }
    void ApplyPendingPosition();
    Vec2 NextPosition() const { return HasPendingMovePos ? PendingMovePos : Rigidbody ? Rigidbody->Position() : Vec2(); }
    Vec2 PendingMovePos;
    bool HasPendingMovePos = false;
};
