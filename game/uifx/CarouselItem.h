// An item of a carousel that has animations of its own: it takes the carousel's scale whenever none of them runs.
#pragma once
#include "engine/scene/component.h"
#include "game/ui/ICarouselChild.h"

class ShimmerController;
class UIHoverPunch;
class UIScaleAnimator;
class UIScalePulse;

class CarouselItem : public Component, public ICarouselChild, public ICarouselScaleHandler {
public:
    float RestScale() const { return _carouselScale * targetBaseScale; }
    void SetCarouselScale(float desiredScale, float lerpAlpha, bool instant) override;
    void OnCarouselUpdate(float nearness) override;

    void Awake() override;                                // a class that overrides it calls it
    void Describe(Fields& f);
protected:
    void TriggerShimmer();
    // The object's own components, where they are missing:
    Ref<UIScalePulse> scalePulse;
    Ref<UIScaleAnimator> scaleAnimator;
    Ref<UIHoverPunch> hoverPunch;
    Ref<ShimmerController> shimmerController;
    bool useShimmer = true;
    float targetBaseScale = 1, _carouselScale = 1;        // _carouselScale: the factor that the carousel sets
    bool _entranceComplete = true;                        // until then the entrance animation controls the scale
};
