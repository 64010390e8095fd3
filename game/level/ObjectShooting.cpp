#include "game/level/ObjectShooting.h"
#include "game/core/SoundEventSO.h"

void ShootingValues::Describe(Fields& f) {
    FIELDS(shootInterval, initialDelay, nearestTarget, projectilePrefab, projectileSpeed, pattern, projectilesPerShot, spreadAngle, homingStrength, homingDuration,
           targetPlayer, fixedDirection, leadTarget, shootOffset, shootSfx, muzzleVfxPrefab, muzzleVfxDuration);
}
void ObjectShooting::Describe(Fields& f) {
    ShootingValues::Describe(f);
    FIELDS(preset, overrideProjectile, overrideTargeting, overrideTiming);
}
ASSET(ShootingConfigSO)
