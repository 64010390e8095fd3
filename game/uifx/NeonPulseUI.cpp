// Makes the shadow and the outline of an image pulse: by default only in the item in the middle of a carousel.
#include "engine/base/time.h"
#include "engine/ui/graphic.h"
#include "game/core/Swing.h"
#include "game/ui/ICarouselChild.h"

class NeonPulseUI final : public Component, public ICarouselChild {
public:
    float pulseSpeed = 2.2f, minAlpha = 0.25f, maxAlpha = 0.9f;   // radians a second
    bool onlyWhenCentered = true;
    float centeredThreshold = 0.95f;                      // how near to the middle: see ICarouselChild

    void OnCarouselUpdate(float nearness) override { _nearness = nearness; }
    void Update() override {
        const bool hidden = onlyWhenCentered && _nearness < centeredThreshold;
        for (Component* c : gameObject->Components())
            if (auto* shadow = As<Shadow>(c)) shadow->effectColor.a = hidden ? 0 : Lerp(minAlpha, maxAlpha, Swing(Time::realtime * pulseSpeed));
    }
    void Describe(Fields& f) { FIELDS(pulseSpeed, minAlpha, maxAlpha, onlyWhenCentered, centeredThreshold); }
private:
    float _nearness = 0;
};
COMPONENT(NeonPulseUI)
