#include "game/hud/HeartController.h"
#include "engine/draw/material.h"
#include "engine/ui/image.h"
#include "game/core/Pulse.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/hud/GlitchController.h"

COMPONENT(HeartController)
void HeartController::Describe(Fields& f) { FIELDS(heartImage, glitchMaterial, glitchController, popDuration, popScale, popCurve, glitchDuration, popSound, hideSound); }

void HeartController::Awake() {
    _baseScale = gameObject->LocalScale();
    if (heartImage && glitchMaterial) heartImage->material = glitchMaterial;
    if (!glitchController) glitchController = GetComponent<GlitchController>();
}

void HeartController::Show() {
    if (heartImage) heartImage->SetEnabled(true);
    DisableGlitch();
}

void HeartController::Hide(bool instant) {
    if (instant) Vanish();
    else StartRoutine(Glitch([this] { Vanish(); }));
}

void HeartController::Vanish() {
    if (heartImage) heartImage->SetEnabled(false);
    PlaySfx(hideSound.get());
}

void HeartController::SetAlpha(float alpha) {
    if (!heartImage) heartImage = GetComponent<Image>();
    if (heartImage) heartImage->color.a = Clamp01(alpha);
}

// ---- glitch ----

void HeartController::EnableGlitch() { if (glitchController) glitchController->EnableGlitch(); }
void HeartController::DisableGlitch() { if (glitchController) glitchController->DisableGlitch(); }
void HeartController::PlayGlitch() { if (glitchController) StartRoutine(Glitch({})); }

Routine HeartController::Glitch(std::function<void()> then) {
    if (glitchController) {
        EnableGlitch();
        co_await RealSeconds{glitchDuration};
        DisableGlitch();
    }
    if (then) then();
}

// ---- pop ----

void HeartController::PlayPopAnimation(float scale, float duration) {
    if (!gameObject->ActiveInHierarchy()) return;
    StopRoutine(_pop);
    _pop = StartRoutine(Pulse(gameObject, _baseScale, _baseScale * scale, duration / 2, 1, AlongCurve{&popCurve}, AlongCurve{&popCurve}));
    PlaySfx(popSound.get());
}
