// Lets an image appear and vanish for ever, each time in another colour. In game time.
#include "engine/base/curve.h"
#include "engine/base/random.h"
#include "game/core/Tween.h"
#include "game/uifx/Tint.h"

ENUM(PulseColorMode, Random, Gradient, HueShift)

class UIPulseAlpha final : public Component {
public:
    float fadeTime = 1, alphaStart = 0, alphaEnd = 1;     // seconds for each half
    Curve fadeCurve = Curve::EaseInOut();
    PulseColorMode colorMode = PulseColorMode::Random;
    Gradient gradient;                                    // only the mode Gradient uses this
    float hueShiftSpeed = 0.1f;                           // the part of all hues that each time adds

    void Awake() override {
        _image = GetComponent<Graphic>();
        if (_image) _hue = HueOf(_image->color);
    }
    void OnEnable() override { if (_image) StartRoutine(Run()); }
    void OnDisable() override { StopAllRoutines(); }
    void Describe(Fields& f) { FIELDS(fadeTime, alphaStart, alphaEnd, fadeCurve, colorMode, gradient, hueShiftSpeed); }
private:
    Routine Run() {
        auto appear = [this](float t) { _image->color.a = Lerp(alphaStart, alphaEnd, Clamp01(Along(fadeCurve, Clamp01(t)))); };
        auto vanish = [this](float t) { _image->color.a = Lerp(alphaEnd, alphaStart, Clamp01(Along(fadeCurve, Clamp01(t)))); };
        const float time = std::max(fadeTime, ShortestFade);
        for (;;) {
            co_await TweenSteps(time, appear, false);
            co_await TweenSteps(time, vanish, false);
            _image->color = NextColor().WithAlpha(0);
        }
    }
    Color NextColor() {
        if (colorMode == PulseColorMode::Gradient) return gradient.Evaluate(Random::Value());
        if (colorMode == PulseColorMode::HueShift) {
            _hue += hueShiftSpeed;
            if (_hue > 1) _hue -= 1;
            return WithHue({1, 0, 0, 1}, _hue);
        }
        const float r = Random::Value(), g = Random::Value(), b = Random::Value();
        return {r, g, b, 1};
    }
    static constexpr float ShortestFade = 0.01f;
    Ref<Graphic> _image;
    float _hue = 0;
};
COMPONENT(UIPulseAlpha)
