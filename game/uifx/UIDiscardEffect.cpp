#include "game/uifx/UIDiscardEffect.h"
#include "engine/ui/canvas.h"
#include "game/core/Tween.h"

static constexpr float ShortestDiscard = 0.05f, ShakeUpwards = 0.4f;   // seconds; part of the shake to the sides

COMPONENT(UIDiscardEffect)
void UIDiscardEffect::Describe(Fields& f) { FIELDS(targetGroup, targetRect, duration, scaleCurve, alphaCurve, shakeAmplitude, shakeFrequency); }

void UIDiscardEffect::Awake() {
    if (targetGroup || targetRect) return;
    targetGroup = GetComponent<CanvasGroup>();
    targetRect = RectTransform::Of(gameObject);
}

void UIDiscardEffect::Play(std::function<void()> onComplete) {
    Reset();
    if (targetRect) {
        _restScale = targetRect->gameObject->LocalScale();
        _restPlace = targetRect->AnchoredPosition();
    }
    _discarded = true;
    if (targetGroup) targetGroup->ignoreParentGroups = true;
    _routine = StartRoutine(Discard(std::move(onComplete)));
}

void UIDiscardEffect::Reset() {
    StopRoutine(_routine);
    if (targetGroup) {
        targetGroup->alpha = 1;
        targetGroup->ignoreParentGroups = false;
    }
    if (!std::exchange(_discarded, false) || !targetRect) return;
    targetRect->gameObject->SetLocalScale(_restScale);
    targetRect->SetAnchoredPosition(_restPlace);
}

Routine UIDiscardEffect::Discard(std::function<void()> onComplete) {
    auto step = [&](float t) {
        t = Clamp01(t);
        if (targetGroup) targetGroup->alpha = Along(alphaCurve, t);
        if (!targetRect) return;
        float way = (1 - t) * shakeAmplitude * std::sin(t * shakeFrequency);
        targetRect->gameObject->SetLocalScale(_restScale * Along(scaleCurve, t));
        targetRect->SetAnchoredPosition(_restPlace + Vec2{way, way * ShakeUpwards});
    };
    co_await TweenSteps(std::max(duration, ShortestDiscard), step);
    _routine = {};
    if (onComplete) onComplete();
}
