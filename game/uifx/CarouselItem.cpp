#include "game/uifx/CarouselItem.h"
#include "engine/scene/object.h"
#include "game/uifx/ShimmerController.h"
#include "game/uifx/UIHoverPunch.h"
#include "game/uifx/UIScaleAnimator.h"
#include "game/uifx/UIScalePulse.h"

void CarouselItem::Describe(Fields& f) { FIELDS(scalePulse, scaleAnimator, hoverPunch, shimmerController, useShimmer); }

void CarouselItem::Awake() {
    if (!scalePulse) scalePulse = GetComponent<UIScalePulse>();
    if (!scaleAnimator) scaleAnimator = GetComponent<UIScaleAnimator>();
    if (!hoverPunch) hoverPunch = GetComponent<UIHoverPunch>();
    if (!shimmerController) shimmerController = GetComponent<ShimmerController>();
    if (scalePulse) scalePulse->SetEnabled(false);
}

void CarouselItem::TriggerShimmer() { if (useShimmer && shimmerController) shimmerController->Play(); }

void CarouselItem::SetCarouselScale(float desiredScale, float lerpAlpha, bool instant) {
    _carouselScale = instant ? desiredScale : Lerp(_carouselScale, desiredScale, Clamp01(lerpAlpha));
}

void CarouselItem::OnCarouselUpdate(float) {
    if (scaleAnimator) scaleAnimator->BaseScale = Vec3{1, 1, 1} * _carouselScale;   // the entrance leads there, too
    if (!_entranceComplete) return;
    const float scale = RestScale();
    if (scalePulse) scalePulse->BaseScale = scale;
    if (hoverPunch) hoverPunch->RestScale = scale;
    bool animated = (scaleAnimator && scaleAnimator->IsAnimating()) || (scalePulse && scalePulse->Enabled()) || (hoverPunch && hoverPunch->IsAnimating());
    if (!animated) gameObject->SetLocalScale({scale, scale, 1});
}
