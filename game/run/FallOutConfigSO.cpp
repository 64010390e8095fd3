#include "game/run/FallOutConfigSO.h"

ASSET(FallOutConfigSO)

void FallOutConfigSO::Describe(Fields& f) {
    FIELDS(enabled, fallBelowAnchorsOffset, fallCheckCooldown, fallDuration, cameraMoveSpeed, respawnYOffset, respawnInvincibilityDuration,
           respawnPauseDuration, cameraReturnDuration, respawnSafeRunway, respawnMaxWaitTime, scrollCompensationFactor, debugLogRespawn);
}

void FallOutConfigSO::OnValidate() {
    auto atLeast = [](float& value, float low) { value = std::max(value, low); };
    atLeast(fallBelowAnchorsOffset, 0);
    atLeast(fallCheckCooldown, 0.1f);
    atLeast(fallDuration, 0.2f);
    atLeast(cameraMoveSpeed, 1);
    atLeast(respawnYOffset, 0);
    atLeast(respawnInvincibilityDuration, 0);
    atLeast(respawnPauseDuration, 0);
    atLeast(cameraReturnDuration, 0.2f);
    atLeast(respawnSafeRunway, 0);
    atLeast(respawnMaxWaitTime, 1);
    atLeast(scrollCompensationFactor, 0);
}
