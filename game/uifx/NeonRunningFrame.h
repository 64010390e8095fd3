// Lets lights run around a frame: the image beside it, whose material is `neon-frame`. Set its colours after it is
// enabled, as that resets them.
#pragma once
#include "game/uifx/ShaderEffect.h"

class NeonRunningFrame final : public ShaderEffect {
public:
    bool IsActive() const;
    void SetActive(bool active);
    void SetColor(Color neon);
    void SetSpeed(float speed) { Write("_CometSpeed", speed); }   // radians a second
    void ApplyDefaults() override;
    void Describe(Fields& f);
private:
    Color defaultNeonColor{0.4f, 1, 0.7f, 1};
    float defaultBaseStrength = 0.5f;                     // the light of the frame where no comet is
    float defaultCometIntensity = 2.5f, defaultCometSpeed = 1.4f, defaultCometWidth = 0.18f, defaultCometSoftness = 0.18f, defaultCometCount = 1;
    float defaultPulseSpeed = 2, defaultPulseAmount = 0.25f;
};
