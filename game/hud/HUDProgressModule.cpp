#include "game/hud/HUDProgressModule.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "game/core/Pulse.h"

COMPONENT(HUDProgressModule)
void HUDProgressModule::Describe(Fields& f) {
    FIELDS(progressBar, progressFill, trackRect, chevrons, runnerMarker, finishFlag, finishGlow, glowTargets, hideOnFull, smooth, lerpSpeed, chevronsSpeed,
           finishPulseThreshold, finishPulseScale, finishPulseDuration, colorGradient, glowColor, glowFlashDuration);
    SHOW(_displayedProgress);
}

static constexpr float Full = 0.999f, SmallestGain = 0.0001f;
static constexpr float ArrivalTime = 0.4f;                // seconds in which the runner on the bar goes from its end to the flag

// ---- modes ----

void HUDProgressModule::StartUpdates() {
    if (!_marathonMode && chevrons && !_chevronsRoutine && IsActiveAndEnabled()) _chevronsRoutine = StartRoutine(ScrollChevrons());
    EnsureRunnerMarkerSetup();
}

void HUDProgressModule::StopAllLocalRoutines() {
    BlendGlow(0);
    _glowBase.clear();
    if (finishFlag) finishFlag->gameObject->SetLocalScale({1, 1, 1});
    for (auto* routine : {&_smoothRoutine, &_chevronsRoutine, &_finishPulseRoutine, &_glowFlashRoutine, &_arrivalRoutine}) StopRoutine(*routine);
}

void HUDProgressModule::SetMarathonMode(bool enabled) {
    _marathonMode = enabled;
    gameObject->SetActive(!enabled);                      // the endless mode has no finish
    if (!enabled) return;
    SetProgress(0);
    StopAllLocalRoutines();
}

// ---- progress ----

void HUDProgressModule::SetProgress(float value) {
    _displayedProgress = value;
    if (progressFill) progressFill->fillAmount = value;
    else if (progressBar) progressBar->SetValue(value);
}

void HUDProgressModule::UpdateProgress(float target, bool immediate) {
    Component* bar = progressFill ? static_cast<Component*>(progressFill.get()) : progressBar.get();
    if (_marathonMode || !bar) return;
    if (hideOnFull) bar->gameObject->SetActive(target < Full);
    StopRoutine(_smoothRoutine);
    if (smooth && !immediate) {
        _smoothRoutine = StartRoutine(SmoothProgress(target));
        return;
    }
    bool gained = _displayedProgress + SmallestGain < target;
    SetProgress(target);
    UpdateDecor(target, gained);
}

Routine HUDProgressModule::SmoothProgress(float target) {
    float start = _displayedProgress < 0 ? target : _displayedProgress;
    auto step = [&](float t) {
        SetProgress(Lerp(start, target, Clamp01(t)));
        UpdateDecor(_displayedProgress, false);
    };
    co_await TweenSteps(1 / lerpSpeed, step);
    SetProgress(target);
    UpdateDecor(target, true);
}

// ---- effects ----

void HUDProgressModule::UpdateDecor(float progress, bool flash) {
    if (progressFill && !colorGradient.Empty()) progressFill->color = colorGradient.Evaluate(progress);
    UpdateRunnerMarker(progress);
    UpdateFinishPulse(progress);
    if (flash) TriggerGlowFlash();
}

RectTransform* HUDProgressModule::GetTrack() const {
    if (trackRect) return trackRect.get();
    if (progressFill) return progressFill->Transform();
    return progressBar && progressBar->fillRect ? RectTransform::Of(progressBar->fillRect->gameObject->Parent()) : nullptr;   // the fill itself grows
}

void HUDProgressModule::EnsureRunnerMarkerSetup() {
    RectTransform* track = GetTrack();
    if (!runnerMarker || !track || runnerMarker->gameObject->Parent() == track->gameObject) return;
    runnerMarker->gameObject->SetParent(track->gameObject, false);
}

void HUDProgressModule::UpdateRunnerMarker(float progress) {
    RectTransform* track = GetTrack();
    if (!runnerMarker || !track) return;
    auto moveTo = [&](RectTransform& mark, float part) {
        mark.SetAnchoredPosition({(part - track->Pivot().x) * track->Width(), mark.AnchoredPosition().y});
    };
    moveTo(*runnerMarker, progress);
    for (auto* part : {&finishFlag, &finishGlow}) if (*part) moveTo(**part, 1);
}

void HUDProgressModule::Celebrate(bool isOver) {
    if (!finishGlow || finishGlow->gameObject->ActiveSelf() == isOver) return;
    finishGlow->gameObject->SetActive(isOver);
    if (runnerMarker) runnerMarker->gameObject->SetActive(true);
    if (isOver && runnerMarker && finishFlag) _arrivalRoutine = StartRoutine(ReachFlag());
}

Routine HUDProgressModule::ReachFlag() {
    const Vec2 start = runnerMarker->AnchoredPosition();
    const Vec2 flag{GetTrack()->gameObject->ToLocal(finishFlag->gameObject->Position()).x, start.y};
    co_await TweenSteps(ArrivalTime, [&](float part) { runnerMarker->SetAnchoredPosition(Lerp(start, flag, part)); });
    runnerMarker->gameObject->SetActive(false);           // else it would hide the flag
}

void HUDProgressModule::UpdateFinishPulse(float progress) {
    if (!finishFlag) return;
    if (progress >= finishPulseThreshold) {
        const Vec3 base = finishFlag->gameObject->LocalScale();
        if (!_finishPulseRoutine) _finishPulseRoutine = StartRoutine(Pulse(finishFlag->gameObject, base, base * finishPulseScale, finishPulseDuration, Endless));
    } else {
        StopRoutine(_finishPulseRoutine);
        finishFlag->gameObject->SetLocalScale({1, 1, 1});
    }
}

void HUDProgressModule::TriggerGlowFlash() {
    if (glowTargets.empty() || !IsActiveAndEnabled()) return;
    if (_glowBase.empty()) for (auto& target : glowTargets) _glowBase.push_back(target ? target->color : Color{});
    StopRoutine(_glowFlashRoutine);
    _glowFlashRoutine = StartRoutine(FlashGlow());
}

void HUDProgressModule::BlendGlow(float strength) {
    for (size_t i = 0; i < _glowBase.size(); i++) if (glowTargets[i]) glowTargets[i]->color = Lerp(_glowBase[i], glowColor, strength);
}

Routine HUDProgressModule::FlashGlow() {
    auto upAndDown = [&](float t) { BlendGlow(1 - std::abs(2 * Clamp01(t) - 1)); };
    co_await TweenSteps(glowFlashDuration, upAndDown);
    BlendGlow(0);
    _glowBase.clear();
}

Routine HUDProgressModule::ScrollChevrons() {
    for (;;) {
        float& x = chevrons->uv.x;
        x -= Time::unscaledDeltaTime * chevronsSpeed;
        if (x < -1) x++;
        co_await NextFrame();
    }
}
