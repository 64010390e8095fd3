#include "game/uifx/UIScreenFX.h"
#include "engine/draw/material.h"
#include "game/core/Tween.h"

static constexpr float ShortestEffect = 0.0001f;

COMPONENT(UIScreenFX)
void UIScreenFX::Describe(Fields& f) { FIELDS(image, targetIntensity, inDuration, outDuration, ease, clearsOnEnable); }

void UIScreenFX::Awake() {
    if (!image) image = GetComponent<Graphic>();
    if (Knows("_Alpha")) _defaultAlpha = image->block.GetFloat("_Alpha", image->material->GetFloat("_Alpha"));
}
void UIScreenFX::OnEnable() { if (clearsOnEnable) StartFX(targetIntensity, 0, outDuration); }

bool UIScreenFX::Knows(const char* property) const { return image && image->material && image->material->HasProperty(property); }

float UIScreenFX::GetCurrentIntensity() const {
    return Knows("_Intensity") ? image->block.GetFloat("_Intensity", image->material->GetFloat("_Intensity")) : 0;
}

void UIScreenFX::PlayIn(std::optional<float> customIntensity, std::optional<float> customDuration) {
    StartFX(0, customIntensity.value_or(targetIntensity), customDuration.value_or(inDuration));
}
void UIScreenFX::PlayOut(std::optional<float> customDuration) { StartFX(GetCurrentIntensity(), 0, customDuration.value_or(outDuration)); }

void UIScreenFX::StartFX(float from, float to, float duration) {
    StopRoutine(_routine);
    if (image && image->material) _routine = StartRoutine(Fade(from, to, std::max(duration, ShortestEffect)));
}

Routine UIScreenFX::Fade(float from, float to, float duration) {
    image->SetEnabled(true);
    const bool fades = Knows("_Intensity"), appears = Knows("_Alpha");
    auto step = [&](float t) {
        const float part = Clamp01(Along(ease, Clamp01(t)));
        if (fades) image->block.SetFloat("_Intensity", Lerp(from, to, part));
        if (appears) image->block.SetFloat("_Alpha", Lerp(_defaultAlpha, 1.f, part));
    };
    co_await TweenSteps(duration, step);
    if (fades) image->block.SetFloat("_Intensity", to);
    if (clearsOnEnable && to <= 0) image->SetEnabled(false);   // nothing is left to be drawn
}
