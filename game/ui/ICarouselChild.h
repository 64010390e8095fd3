// Interfaces for components on the items of a carousel.
#pragma once

class ICarouselChild {
public:
    virtual ~ICarouselChild() = default;
    virtual void OnCarouselUpdate(float nearness) = 0;    // every frame: 1 in the middle, 0 far away from it
};

// An item that sizes itself; the carousel leaves its scale alone.
class ICarouselScaleHandler {
public:
    virtual ~ICarouselScaleHandler() = default;
    virtual void SetCarouselScale(float desiredScale, float lerpAlpha, bool instant) = 0;   // moves to it by that share of the way
};
