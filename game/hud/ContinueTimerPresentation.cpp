#include "game/hud/ContinueTimerPresentation.h"
#include "engine/base/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/UIAnimator.h"

COMPONENT(ContinueTimerPresentation)
void ContinueTimerPresentation::Describe(Fields& f) {
    FIELDS(timerGroup, timerRoot, timerFillImage, timerText, rotatingRing, normalFillColor, urgentFillColor, normalTextColor, urgentTextColor,
           entranceDuration, entranceStartScale, tickPunchScale, urgentTickPunchScale, tickPunchDuration, rotateRing, ringRotationSpeed);
}

static void SetScaleOf(const Ref<RectTransform>& rect, float scale) { if (rect) rect->gameObject->SetLocalScale({scale, scale, 1}); }

void ContinueTimerPresentation::ResetState() {
    StopAllPresentation();
    SetUrgent(false);
    if (timerGroup) timerGroup->alpha = 0;
    SetScaleOf(timerRoot, entranceStartScale);
    if (rotatingRing) rotatingRing->gameObject->SetLocalRotation({});
}

void ContinueTimerPresentation::PlayEntrance() {
    StopAllPresentation();
    _fade = AnimHelper::Fade(this, timerGroup.get(), 0, 1, entranceDuration, Ease::OutCubic);
    SetScaleOf(timerRoot, entranceStartScale);
    if (timerRoot) _scale = AnimHelper::ScaleTo(this, timerRoot->gameObject, {1, 1, 1}, entranceDuration, Ease::OutBack);
}

void ContinueTimerPresentation::StopAllPresentation() {
    StopRoutine(_fade);
    StopRoutine(_scale);
    SetScaleOf(timerRoot, 1);
}

void ContinueTimerPresentation::SetTime(int seconds, float normalizedRemaining) {
    SetText(timerText, std::to_string(seconds));
    if (timerFillImage) timerFillImage->fillAmount = Clamp01(normalizedRemaining);
}

void ContinueTimerPresentation::SetUrgent(bool urgent) {
    if (timerFillImage) timerFillImage->color = urgent ? urgentFillColor : normalFillColor;
    if (timerText) timerText->color = urgent ? urgentTextColor : normalTextColor;
}

void ContinueTimerPresentation::PlayTick(bool urgent) {
    SetUrgent(urgent);
    if (!timerRoot || _fade) return;                      // the entrance is still running
    StopRoutine(_scale);
    SetScaleOf(timerRoot, 1);
    _scale = StartRoutine(UIAnimator::AnimatePunch(timerRoot, urgent ? urgentTickPunchScale : tickPunchScale, tickPunchDuration));
}

void ContinueTimerPresentation::Update() {
    if (!rotateRing || !rotatingRing) return;
    GameObject* ring = rotatingRing->gameObject;
    ring->SetLocalRotation(ring->LocalRotation() * Quat::Angle(ringRotationSpeed * Time::unscaledDeltaTime));
}
