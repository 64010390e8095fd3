// Lets a band of light run over a picture, once for each `Play`.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class Image;

class ShimmerController final : public Component {
public:
    void Play();
    void Stop();
    void Awake() override { Rest(); }
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    Routine Sweep();
    bool Knows(const std::string& property) const;
    void Shine(float progress, float intensity);
    void Rest();

    Ref<Image> shimmerImage;                              // lies over the picture, and is seen only while it shines
    float duration = 0.45f;
    Curve progressCurve = Curve::EaseInOut();
    std::string progressProperty = "_Progress", intensityProperty = "_Intensity";   // both belong to the image's shader
    float peakIntensity = 1.35f;
    // Without the first of these properties, the image as a whole lights up and fades.
    bool enableFallback = true;
    float fallbackMaxAlpha = 0.85f;
    Curve fallbackCurve;                                  // without keys, it is half a wave

    bool _isShining = false;
    float _restAlpha = 1;
    RoutineHandle _routine;
};
