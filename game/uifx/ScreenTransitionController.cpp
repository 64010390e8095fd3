#include "game/uifx/ScreenTransitionController.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/core/SceneLoader.h"
#include "game/core/SingleInstance.h"
#include "game/core/Tween.h"

namespace {
constexpr float NearlyCovered = 0.85f, LastPush = 0.1f;   // how much is covered before the new scene appears; seconds for the rest
constexpr float CallOff = 0.25f;                          // seconds to uncover the old scene when no new one comes
}

COMPONENT(ScreenTransitionController)
void ScreenTransitionController::Describe(Fields& f) {
    FIELDS(style, fadeOutDuration, fadeInDuration, fadeCurve, overlayColor, glitchMaxIntensity, glitchNeonColor, glitchTimeScale, rgbSplitMaxIntensity,
           rgbSplitColor, pixelDissolveNoise, pixelDissolveEdgeColor, overlayCanvas, overlay, overlayGroup, glitchOverlay, rgbSplitOverlay, pixelDissolveOverlay);
    SHOW(_visible);
}

void ScreenTransitionController::Awake() {
    if (!BecomeInstance(this)) return;
    overlay->color = overlayColor;
    overlayGroup->alpha = 0;
    for (auto& layer : {glitchOverlay, rgbSplitOverlay, pixelDissolveOverlay}) layer->gameObject->SetActive(false);
    Hide();
}

void ScreenTransitionController::Start() {
    auto* loader = SceneLoader::Instance.get();
    if (!loader) return;
    loader->OnSceneLoadStarted.Add(this, &ScreenTransitionController::OnSceneLoadStarted);
    loader->OnSceneAboutToActivate.Add(this, &ScreenTransitionController::OnSceneAboutToActivate);
    loader->OnSceneLoadCompleted.Add(this, &ScreenTransitionController::OnSceneLoadCompleted);
    loader->OnSceneLoadCancelled.Add(this, &ScreenTransitionController::OnSceneLoadCancelled);
    loader->OnSceneLoadError.Add(this, &ScreenTransitionController::OnSceneLoadError);
}

void ScreenTransitionController::Update() {
    if (_visible && style == TransitionStyle::NeonGlitch)
        glitchOverlay->block.SetFloat("_TimeParam", float(Time::realtime) * std::max(glitchTimeScale, 0.01f));
}

void ScreenTransitionController::Show() {
    _visible = true;
    overlayCanvas->gameObject->SetActive(true);
}

void ScreenTransitionController::Hide() {
    _visible = false;
    overlayCanvas->gameObject->SetActive(false);
}

// ---- the load ----

void ScreenTransitionController::OnSceneLoadStarted() {
    Show();
    SwitchLayer(true);
    Move(0, 1, fadeOutDuration, false);
}
void ScreenTransitionController::OnSceneAboutToActivate() { Move(NearlyCovered, 1, LastPush, false); }
void ScreenTransitionController::OnSceneLoadCancelled() { Uncover(CallOff); }
void ScreenTransitionController::Uncover(float duration) { Move(1, 0, duration, true); }

// ---- the cover ----

void ScreenTransitionController::Move(float from, float to, float duration, bool thenHide) {
    StopRoutine(_moving);
    if (style == TransitionStyle::Fade) from = overlayGroup->alpha;   // from where it is now
    _moving = StartRoutine(Cover(from, to, duration, thenHide));
}

Routine ScreenTransitionController::Cover(float from, float to, float duration, bool thenHide) {
    auto step = [&](float t) { SetCover(Lerp(from, to, Clamp01(Along(fadeCurve, Clamp01(t))))); };
    if (!Approximately(from, to)) co_await TweenSteps(duration, step);
    SetCover(to);
    if (!thenHide) co_return;
    SwitchLayer(false);
    Hide();
}

RawImage* ScreenTransitionController::Layer() const {
    switch (style) {
        case TransitionStyle::Fade: break;
        case TransitionStyle::NeonGlitch: return glitchOverlay.get();
        case TransitionStyle::RGBSplit: return rgbSplitOverlay.get();
        case TransitionStyle::PixelDissolve: return pixelDissolveOverlay.get();
    }
    return nullptr;
}

void ScreenTransitionController::SetCover(float amount) {
    switch (style) {
        case TransitionStyle::Fade: overlayGroup->alpha = amount; break;
        case TransitionStyle::NeonGlitch: glitchOverlay->block.SetFloat("_Intensity", amount * glitchMaxIntensity); break;
        case TransitionStyle::RGBSplit: rgbSplitOverlay->block.SetFloat("_Intensity", amount * rgbSplitMaxIntensity); break;
        case TransitionStyle::PixelDissolve: pixelDissolveOverlay->block.SetFloat("_Cutoff", amount); break;
    }
}

void ScreenTransitionController::SwitchLayer(bool on) {
    RawImage* layer = Layer();
    if (!layer) return;
    glitchOverlay->block.SetColor("_Color", glitchNeonColor);
    rgbSplitOverlay->block.SetColor("_Color", rgbSplitColor);
    pixelDissolveOverlay->block.SetColor("_EdgeColor", pixelDissolveEdgeColor);
    if (pixelDissolveNoise) pixelDissolveOverlay->block.SetTexture("_NoiseTex", pixelDissolveNoise.get());
    SetCover(0);
    layer->gameObject->SetActive(on);
}
