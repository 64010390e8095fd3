// How a fall out of the level is noticed, shown and undone.
#pragma once
#include "engine/scene/assets.h"

class FallOutConfigSO final : public Asset {
public:
    bool enabled = true;
    float fallBelowAnchorsOffset = 0.5f;                  // this far below the segment's lower end the player has fallen out
    float fallCheckCooldown = 0.35f;                      // seconds without checks after a fall
    float fallDuration = 0.8f;                            // of the visible fall
    float cameraMoveSpeed = 4;                            // rate of the camera's glide towards the ground ahead

    float respawnYOffset = 1.5f;                          // above the ground
    float respawnInvincibilityDuration = 3;
    float respawnPauseDuration = 0.3f;                    // stillness before the camera returns
    float cameraReturnDuration = 1.2f;                    // pause and return together

    float respawnSafeRunway = 5;                          // ground wanted ahead; 0: no check
    float respawnMaxWaitTime = 4;                         // after this wait any ground will do
    float scrollCompensationFactor = 0.75f;               // share of what scrolls past during pause and return, added to the runway

    bool debugLogRespawn = true;

    void OnValidate() override;
    void Describe(Fields& f);
};
