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
    if (!image || !image->material) return;
    _from = from;
    _to = to;
    _fades = true;
    _routine = StartRoutine(Fade(std::max(duration, ShortestEffect)));
    if (!_routine) End();                                 // its object is inactive
}

Routine UIScreenFX::Fade(float duration) {
    image->SetEnabled(true);
    auto step = [this](float t) { Show(t); };
    co_await TweenSteps(duration, step);
    End();
    if (clearsOnEnable && _to <= 0) image->SetEnabled(false);   // nothing is left to be drawn
}

void UIScreenFX::Show(float part) {
    part = Clamp01(Along(ease, part));
    if (Knows("_Intensity")) image->block.SetFloat("_Intensity", Lerp(_from, _to, part));
    if (Knows("_Alpha")) image->block.SetFloat("_Alpha", Lerp(_defaultAlpha, 1.f, part));
}

void UIScreenFX::End() {
    StopRoutine(_routine);
    if (!std::exchange(_fades, false) || !image) return;
    Show(1);
    if (Knows("_Intensity")) image->block.SetFloat("_Intensity", _to);   // whatever the curve ends with
}
