#include "game/worldfx/SpriteGlow.h"
#include "engine/base/time.h"
#include "game/core/Swing.h"

void SpriteGlow::Apply(float intensityOverride) {
    if (_spriteRenderer) _spriteRenderer->block.SetColor("_Color", baseColor * intensityOverride);
}

void SpriteGlow::SetGlow(Color color, float newIntensity) {
    baseColor = color;
    intensity = newIntensity;
    Apply();
}

void SpriteGlow::OnEnable() {
    _spriteRenderer = GetComponent<SpriteRenderer>();
    Apply();
}

void SpriteGlow::Update() {
    if (pulse) Apply(Lerp(pulseMin, pulseMax, Swing(Time::time * pulseSpeed)));
}

COMPONENT(SpriteGlow)
void SpriteGlow::Describe(Fields& f) { FIELDS(baseColor, intensity, pulse, pulseSpeed, pulseMin, pulseMax); }
