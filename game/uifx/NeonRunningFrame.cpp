#include "game/uifx/NeonRunningFrame.h"
#include "engine/scene/object.h"

static constexpr float FrameAlpha = 0.45f;                // the opacity of the frame, beside that of its lights

COMPONENT(NeonRunningFrame)
void NeonRunningFrame::Describe(Fields& f) {
    FIELDS(useInstancedMaterial, defaultNeonColor, defaultBaseStrength, defaultCometIntensity, defaultCometSpeed, defaultCometWidth, defaultCometSoftness,
           defaultCometCount, defaultPulseSpeed, defaultPulseAmount);
}

bool NeonRunningFrame::IsActive() const { return gameObject->ActiveSelf(); }
void NeonRunningFrame::SetActive(bool active) { gameObject->SetActive(active); }

void NeonRunningFrame::SetColor(Color neon) {
    Write("_NeonColor", neon);
    Write("_BaseColor", neon.WithAlpha(neon.a * FrameAlpha));
}

void NeonRunningFrame::ApplyDefaults() {
    SetColor(defaultNeonColor);
    Write("_BaseStrength", defaultBaseStrength);
    SetSpeed(defaultCometSpeed);
    Write("_CometCount", defaultCometCount);
    Write("_CometWidth", defaultCometWidth);
    Write("_CometSoftness", defaultCometSoftness);
    Write("_CometIntensity", defaultCometIntensity);
    Write("_PulseSpeed", defaultPulseSpeed);
    Write("_PulseAmount", defaultPulseAmount);
}
