// How the character moves: everything there is to tune about running, jumping, sliding and dashing.
#pragma once
#include "engine/scene/assets.h"

class PlayerPhysicsConfigSO : public Asset {
public:
    // ---- ground and gravity ----
    float groundCheckRadius = 0.1f;                       // it grows with the speed of the world
    float gravityScale = 1;
    float fallGravityMultiplier = 1.8f;
    float apexVelocityThreshold = 2.5f;                   // slower than this, up or down, counts as the top of a jump; 0: none does
    float apexGravityMultiplier = 0.4f;
    float terminalVelocityMultiplier = 2;                 // a factor for the jump force: see MaxFallSpeed

    // ---- jump ----
    float jumpForce = 16;                                 // the upward speed of a jump
    float coyoteTime = 0.1f;                              // after running off an edge a jump still counts as from the ground
    float jumpBufferTime = 0.12f;                         // an early swipe waits this long for the ground
    float jumpCooldown = 0.05f;

    // ---- slide, and the fast drop from the air ----
    float slideDuration = 0.5f;
    float slideCooldown = 0.15f;                          // counts from the start of the last slide
    float downDashForceMultiplier = 2.5f;                 // a factor for the jump force
    float downDashShockwaveRadius = 3;
    LayerMask downDashShockwaveLayers;                    // without layers, there is no shockwave
    float slideColliderWidthMult = 1.2f;
    float slideColliderHeightMult = 0.66f;
    float slideColliderOffsetDownMult = 0.17f;            // a factor for the normal height

    // ---- dash ----
    float dashDuration = 0.3f;
    float dashDistance = 2.5f;
    float dashCooldown = 1;
    float dashEaseExponent = 2.5f;                        // up to 1: an even speed
    float dashMaxOffsetFromTargetX = 0.6f;                // with 0, there is no limit
    bool dashCameraFollow = false;                        // the world scrolls faster during a dash
    float dashScrollBoostMultiplier = 1.5f;
    bool dashZoomOut = false;                             // the camera moves back during a dash
    float dashZoomOutPercent = 30;
    float dashZoomTransitionDuration = 0.25f;

    // ---- slopes ----
    float slopeAngleThreshold = 5;                        // degrees; less is flat
    float autoSlideOnSteepSlopeAngle = 0;                 // steeper downhills start a slide by themselves; 0: never

    // ---- the place on the screen ----
    float playerTargetX = 0;
    float spawnYOffset = 1;                               // the height above the ground
    bool lockXToTargetWhileGrounded = true;               // the character drifts back to the target after a dash
    float lockXMaxCorrectionPerFixed = 100;               // units per second
    float returnToStartSmoothTime = 0.2f;
    float lockXEpsilon = 0.001f;
    float returnTiltMaxAngle = 8;
    float returnTiltSmoothing = 10;
    float slopeViewSmoothing = 25;                        // per second: how fast the picture follows a landing that lifts the character; 0: at once

    float MaxFallSpeed() const { return jumpForce * terminalVelocityMultiplier; }   // 0: no limit
    void Describe(Fields& f);
};
