#include "game/uifx/UIShimmer.h"
#include "engine/ui/image.h"
#include "game/core/Tween.h"

namespace {
constexpr float ShortestPass = 0.05f;
constexpr float PlainBandAlpha = 0.5f, FaintestBand = 0.01f;
constexpr float BandHeight = 1.02f, NarrowestBand = 2;    // beyond the image's own height, in such heights; units
}

COMPONENT(UIShimmer)
void UIShimmer::Describe(Fields& f) {
    FIELDS(targetImage, mode, unscaledTime, shimmerImage, passDuration, loopDelay, overshootMultiplier, shimmerWidthScale, positionCurve, alphaCurve,
           maxOverlayAlpha, shaderProperty, playOnEnable, loop);
}

void UIShimmer::Play() {
    Stop();
    _routine = StartRoutine(Loop(!loop));
}
void UIShimmer::PlayOnce() {
    Stop();
    _routine = StartRoutine(Loop(true));
}
void UIShimmer::Stop() {
    StopRoutine(_routine);
    if (mode == ShimmerMode::RectMove && shimmerImage) shimmerImage->gameObject->SetActive(false);
    if (mode == ShimmerMode::MaterialUV && targetImage) targetImage->block.SetFloat(shaderProperty, 0);
}

Routine UIShimmer::Loop(bool once) {
    if (!targetImage) targetImage = GetComponent<Image>();
    if (!targetImage) co_return;
    for (;;) {
        Routine pass = mode == ShimmerMode::RectMove ? MoveBand() : DriveShader();
        co_await std::move(pass);
        if (once || !loop) co_return;
        if (loopDelay > 0) co_await RealSeconds{loopDelay};
        if (!loop) co_return;
    }
}

Routine UIShimmer::DriveShader() {
    auto step = [&](float t) { targetImage->block.SetFloat(shaderProperty, Along(positionCurve, Clamp01(t))); };
    co_await TweenSteps(std::max(passDuration, ShortestPass), step, unscaledTime);
    targetImage->block.SetFloat(shaderProperty, 0);
}

Routine UIShimmer::MoveBand() {
    EnsureShimmerImage();
    const float width = targetImage->Transform()->Width(), height = targetImage->Transform()->Height();
    const float bandWidth = std::max(width * shimmerWidthScale, NarrowestBand), reach = (width * overshootMultiplier + bandWidth) / 2;
    RectTransform& band = *shimmerImage->Transform();
    band.SetAnchors({0.5f, 0}, {0.5f, 1});
    band.SetPivot({0.5f, 0.5f});
    band.SetSizeDelta({bandWidth, height * BandHeight});
    shimmerImage->gameObject->SetActive(true);

    auto step = [&](float t) {
        t = Clamp01(t);
        band.SetAnchoredPosition({Lerp(-reach, reach, Clamp01(Along(positionCurve, t))), 0});
        shimmerImage->color.a = Clamp01(alphaCurve.Empty() ? std::sin(Pi * t) : alphaCurve.Evaluate(t)) * _bandAlpha * maxOverlayAlpha;
    };
    co_await TweenSteps(std::max(passDuration, ShortestPass), step, unscaledTime);
    shimmerImage->color.a = _bandAlpha;
    shimmerImage->gameObject->SetActive(false);
}

void UIShimmer::EnsureShimmerImage() {
    if (!shimmerImage) {
        shimmerImage = (new GameObject("_Shimmer", targetImage->gameObject))->AddComponent<Image>();
        shimmerImage->sprite = targetImage->sprite;
        shimmerImage->type = targetImage->type;
        shimmerImage->color.a = PlainBandAlpha;
        shimmerImage->raycastTarget = false;
    }
    if (_bandAlpha < 0) _bandAlpha = std::max(shimmerImage->color.a, FaintestBand);
}
