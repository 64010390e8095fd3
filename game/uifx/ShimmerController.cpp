#include "game/uifx/ShimmerController.h"
#include "engine/draw/material.h"
#include "engine/ui/image.h"
#include "game/core/Tween.h"

namespace {
constexpr float ShortestSweep = 0.05f, FallbackFade = 0.15f;   // seconds
}

COMPONENT(ShimmerController)
void ShimmerController::Describe(Fields& f) {
    FIELDS(shimmerImage, duration, progressCurve, progressProperty, intensityProperty, peakIntensity, enableFallback, fallbackMaxAlpha, fallbackCurve);
}

bool ShimmerController::Knows(const std::string& property) const {
    return !property.empty() && shimmerImage->material && shimmerImage->material->HasProperty(property);
}

void ShimmerController::Shine(float progress, float intensity) {
    if (Knows(progressProperty)) shimmerImage->block.SetFloat(progressProperty, progress);
    if (Knows(intensityProperty)) shimmerImage->block.SetFloat(intensityProperty, intensity);
}

void ShimmerController::Rest() {
    if (!shimmerImage) return;
    if (std::exchange(_isShining, false)) shimmerImage->color.a = _restAlpha;
    Shine(0, 0);
    shimmerImage->gameObject->SetActive(false);
}

void ShimmerController::Play() {
    if (!shimmerImage) return;
    Stop();
    _routine = StartRoutine(Sweep());
}

void ShimmerController::Stop() {
    StopRoutine(_routine);
    Rest();
}

Routine ShimmerController::Sweep() {
    const bool flashes = enableFallback && !Knows(progressProperty);
    _restAlpha = shimmerImage->color.a;
    _isShining = true;
    shimmerImage->gameObject->SetActive(true);
    auto step = [&](float t) {
        t = Clamp01(t);
        const float wave = std::sin(Pi * t);
        Shine(Along(progressCurve, t), wave * peakIntensity);
        if (flashes) shimmerImage->color.a = (fallbackCurve.Empty() ? wave : fallbackCurve.Evaluate(t)) * fallbackMaxAlpha;
    };
    co_await TweenSteps(std::max(duration, ShortestSweep), step);

    const float lit = shimmerImage->color.a;
    auto fade = [&](float t) { shimmerImage->color.a = lit * (1 - Clamp01(t)); };
    if (flashes) co_await TweenSteps(FallbackFade, fade);
    Rest();
}
