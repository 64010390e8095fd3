#include "game/player/PlayerPhysicsConfigSO.h"

void PlayerPhysicsConfigSO::Describe(Fields& f) {
    FIELDS(groundCheckRadius, gravityScale, fallGravityMultiplier, apexVelocityThreshold, apexGravityMultiplier, terminalVelocityMultiplier,
           jumpForce, coyoteTime, jumpBufferTime, jumpCooldown,
           slideDuration, slideCooldown, downDashForceMultiplier, downDashShockwaveRadius, downDashShockwaveLayers,
           slideColliderWidthMult, slideColliderHeightMult, slideColliderOffsetDownMult,
           dashDuration, dashDistance, dashCooldown, dashEaseExponent, dashMaxOffsetFromTargetX,
           dashCameraFollow, dashScrollBoostMultiplier, dashZoomOut, dashZoomOutPercent, dashZoomTransitionDuration,
           slopeAngleThreshold, autoSlideOnSteepSlopeAngle,
           playerTargetX, spawnYOffset, lockXToTargetWhileGrounded, lockXMaxCorrectionPerFixed, returnToStartSmoothTime, lockXEpsilon,
           returnTiltMaxAngle, returnTiltSmoothing, slopeViewSmoothing);
}
ASSET(PlayerPhysicsConfigSO)
