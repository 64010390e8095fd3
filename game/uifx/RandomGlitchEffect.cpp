#include "game/uifx/RandomGlitchEffect.h"
#include "engine/base/random.h"

void RandomGlitchEffect::OnEnable() {
    if (!targetGraphic) targetGraphic = GetComponent<Graphic>();
    if (targetGraphic && glitchMaterial) targetGraphic->material = glitchMaterial;
    StartRoutine(GlitchNowAndThen());
}

Routine RandomGlitchEffect::GlitchNowAndThen() {
    while (true) {
        co_await RealSeconds{Random::Range(minInterval, maxInterval)};
        Disturb(true);
        co_await RealSeconds{glitchDuration};
        Disturb(false);
    }
}

void RandomGlitchEffect::Disturb(bool on) {
    if (targetGraphic) targetGraphic->block.SetFloat("_GlitchOn", on);
}

COMPONENT(RandomGlitchEffect)
void RandomGlitchEffect::Describe(Fields& f) { FIELDS(glitchMaterial, targetGraphic, minInterval, maxInterval, glitchDuration); }
