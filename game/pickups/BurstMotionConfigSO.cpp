#include "game/pickups/BurstMotionConfigSO.h"

void BurstMotionConfigSO::Describe(Fields& f) {
    FIELDS(gravity, linearDamping, angularDamping, useWorldScrolling, parallaxMultiplier,
           enableBounce, bounceLayers, bounciness, minBounceVelocity, horizontalDampingOnBounce, bounceSpinRange, raycastDistance, raycastOriginOffsetY,
           magnetEnabled, magnetForce, magnetAccelerationDistance, animateScale, startScale, scaleAnimDuration, lifeTime, fadeOutDuration,
           offScreenDespawnMargin, collectableDuringBurst, collectDelay);
}
ASSET(BurstMotionConfigSO)
