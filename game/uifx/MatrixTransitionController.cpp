#include "game/uifx/MatrixTransitionController.h"
#include "engine/draw/draw.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/core/Delivery.h"
#include "game/core/Note.h"
#include "game/core/SceneLoader.h"
#include "game/core/SingleInstance.h"
#include "game/core/Tween.h"

namespace {
constexpr int Variants = 4;
constexpr float ShortestEntry = 0.4f;                     // seconds until the loading screen is fully visible
constexpr float HalfGone = 0.5f;                          // the part of the old picture that has gone
constexpr float LastLook = 0.05f;                         // seconds that the overlay stays when the last block has gone
}

COMPONENT(MatrixTransitionController)
void MatrixTransitionController::Describe(Fields& f) {
    FIELDS(cycleVariants, forcedVariant, revealDuration, enterRampDuration, verbose, overlayCanvas, overlayImage);
}

void MatrixTransitionController::Awake() {
    if (!BecomeInstance(this)) return;
    HideOverlayImmediate();
    auto* loader = SceneLoader::Instance.get();
    if (!loader) return;
    loader->OnSceneLoadStarted.Add(this, &MatrixTransitionController::HandleLoadStarted);
    loader->OnSceneLoadProgress.Add(this, &MatrixTransitionController::HandleLoadProgress);
    loader->OnSceneAboutToActivate.Add(this, &MatrixTransitionController::HandleAboutToActivate);
    loader->OnSceneLoadCompleted.Add(this, &MatrixTransitionController::HandleLoadCompleted);
    loader->OnSceneLoadCancelled.Add(this, &MatrixTransitionController::HandleLoadCancelled);
}

void MatrixTransitionController::OnDestroy() { delete _screenshot.get(); }

bool MatrixTransitionController::IsActive() const { return overlayCanvas->gameObject->ActiveSelf(); }

void MatrixTransitionController::HandleLoadStarted() {
    StopRoutine(_reveal);                                 // that of the previous load may still run
    const int variant = cycleVariants ? _variantIndex++ % Variants : int(forcedVariant);
    if (verbose) Note("", "[MatrixTransition] Start variant={0}", EnumName(TransitionVariant(variant)));
    overlayImage->block.SetFloat("_Variant", float(variant));
    overlayImage->block.SetFloat("_Phase", 0);
    overlayImage->block.SetFloat("_Progress", 0);
    overlayImage->block.SetFloat("_Soft", World::SceneName() == "Preloader");
    _progress = 0;
    _entered = -Patience / ShortestEntry;
    CaptureScreenshot();
    overlayCanvas->gameObject->SetActive(true);
}

// After a while, follows the progress of the load, but takes at least ShortestEntry. It doesn't wait half gone for files on their way.
void MatrixTransitionController::Update() {
    if (!IsActive()) return;
    float wanted = Delivery::ofAll < 1 ? 1 : Clamp01(_progress / std::max(enterRampDuration, 0.0001f));
    _entered = std::min(wanted, _entered + Time::unscaledDeltaTime / ShortestEntry);
    overlayImage->block.SetFloat("_Progress", _entered);
    overlayImage->block.SetFloat("_TimeParam", float(Time::unscaledTime));
}

void MatrixTransitionController::HandleAboutToActivate() {
    StopRoutine(_reveal);
    _reveal = StartRoutine(RevealPhase());
}

void MatrixTransitionController::HandleLoadCompleted() {
    if (verbose) Note("", "[MatrixTransition] Load completed");
    if (!_reveal && IsActive()) HandleAboutToActivate();
}

void MatrixTransitionController::HandleLoadCancelled() {
    if (verbose) Note("", "[MatrixTransition] Cancelled");
    HideOverlayImmediate();
}

// The whole screen: the loading screen, or what is left of the old scene's picture in front of it.
void MatrixTransitionController::CaptureScreenshot() {
    delete _screenshot.get();
    _screenshot = CaptureFrame();
    overlayImage->block.SetTexture("_OldTex", _screenshot.get());
}

// After a quick load, goes on removing the old scene's picture, which still covers most. Otherwise starts with one of the loading screen.
Routine MatrixTransitionController::RevealPhase() {
    const float gone = _entered < HalfGone ? std::max(_entered, 0.f) : 0;
    if (_entered > gone) {
        CaptureScreenshot();
        overlayImage->block.SetFloat("_Soft", 0);
    }
    overlayImage->block.SetFloat("_Phase", 1);
    auto reveal = [&](float part) { overlayImage->block.SetFloat("_Reveal", Lerp(gone, 1.f, Clamp01(part))); };
    reveal(0);
    co_await TweenSteps(revealDuration * (1 - gone), reveal);
    co_await RealSeconds{LastLook};
    HideOverlayImmediate();
}

void MatrixTransitionController::HideOverlayImmediate() {
    overlayCanvas->gameObject->SetActive(false);
    delete _screenshot.get();
}
