#include "game/ads/AdLoadingOverlay.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/Logger.h"
#include "game/core/calls.h"
#include "game/ui/UIAnimator.h"

namespace {
constexpr float SlowAt = 0.6f;                            // the part of the time-out after which the text changes
constexpr float SpinnerSpeed = -360;                      // degrees per second
}

COMPONENT(AdLoadingOverlay)
void AdLoadingOverlay::Describe(Fields& f) {
    FIELDS(overlayPanel, loadingSpinner, statusText, tipText, cancelButton, progressBar, canvasGroup, fadeInDuration, fadeOutDuration,
           minDisplayTime, timeout, allowCancel, blockRaycast, loadingText, timeoutText, tips);
}

void AdLoadingOverlay::Awake() {
    if (Instance) return Destroy(gameObject);
    Instance = this;
    if (!canvasGroup) canvasGroup = overlayPanel->GetOrAddComponent<CanvasGroup>();
    if (cancelButton) cancelButton->onClick.Add(this, &AdLoadingOverlay::Cancel);
    overlayPanel->SetActive(false);
}

void AdLoadingOverlay::Show(const std::string& customText, std::function<void()> onCancel) {
    if (_isVisible) return;
    _isVisible = true;
    _shownFor = 0;
    _onCancel = std::move(onCancel);
    overlayPanel->SetActive(true);
    canvasGroup->blocksRaycasts = blockRaycast;
    UpdateStatus(customText.empty() ? Localize(loadingText) : customText);
    if (!tips.empty()) SetText(tipText, Localize(tips[size_t(Random::Range(0, int(tips.size())))]));
    if (cancelButton) cancelButton->gameObject->SetActive(_onCancel && allowCancel);
    StopAllRoutines();
    _fade = StartRoutine(UIAnimator::AnimateAlpha(canvasGroup, 0, 1, fadeInDuration));
}

void AdLoadingOverlay::UpdateStatus(const std::string& text) { SetText(statusText, text); }

void AdLoadingOverlay::Update() {
    if (!_isVisible) return;
    const float before = _shownFor, slow = timeout * SlowAt;
    _shownFor += Time::unscaledDeltaTime;
    if (loadingSpinner) loadingSpinner->SetLocalRotation(Quat::Angle(_shownFor * SpinnerSpeed));
    if (progressBar) progressBar->fillAmount = Clamp01(_shownFor / timeout);
    if (before < slow && _shownFor >= slow) UpdateStatus(Localize(timeoutText));
    if (_shownFor < timeout) return;
    Logger::LogWarning("[AdLoadingOverlay] Ad loading timed out");
    Cancel();
}

void AdLoadingOverlay::Cancel() {
    auto callback = std::move(_onCancel);
    HideImmediate();
    if (callback) callback();
}

void AdLoadingOverlay::Hide() {
    if (!_isVisible) return;
    if (_shownFor < minDisplayTime) StartRoutine(HideAfter(minDisplayTime - _shownFor));
    else HideImmediate();
}

Routine AdLoadingOverlay::HideAfter(float seconds) {
    co_await RealSeconds{seconds};
    HideImmediate();
}

void AdLoadingOverlay::HideImmediate() {
    if (!_isVisible) return;
    _isVisible = false;
    _onCancel = nullptr;
    StopRoutine(_fade);
    _fade = StartRoutine(FadeOut());
}

// A fade breaks off here, so the picture is left fully visible or gone.
void AdLoadingOverlay::OnDisable() {
    if (!canvasGroup) return;
    canvasGroup->alpha = 1;
    overlayPanel->SetActive(_isVisible);
}

Routine AdLoadingOverlay::FadeOut() {
    Routine fade = UIAnimator::AnimateAlpha(canvasGroup, canvasGroup->alpha, 0, fadeOutDuration);
    co_await std::move(fade);
    overlayPanel->SetActive(false);
}
