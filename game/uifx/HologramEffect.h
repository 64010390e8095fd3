// Turns the graphic beside it into a flickering hologram, which fades in and out and may be disturbed for a moment.
#pragma once
#include "engine/ui/graphic.h"

class HologramEffect final : public Component {
public:
    Color hologramColor{0.2f, 0.9f, 1, 1};
    float intensity = 1;                                  // 0: nothing is seen
    float colorBlend = 0.3f;                              // how much of the graphic's own colours hologramColor replaces
    float scanlineSpeed = 2, scanlineCount = 100, scanlineIntensity = 0.3f;
    float flickerSpeed = 8, flickerIntensity = 0.1f;
    float edgeGlow = 1.5f, edgeThreshold = 0.1f;
    float glitchIntensity = 0.1f, glitchSpeed = 3;
    bool animateOnEnable = true;                          // it fades in
    float fadeInDuration = 0.5f;                          // seconds; it fades out in the same time

    void SetColor(Color color);
    void SetIntensity(float value, bool animate);
    void FadeIn(float duration);
    void FadeOut(float duration);
    void TriggerGlitch(float duration, float burstIntensity);

    void OnEnable() override;
    void Update() override;
    void OnDisable() override;                            // shows the plain picture
    void Describe(Fields& f);
private:
    Routine Glitch(float duration, float burst);
    void Show();
    Ref<Graphic> _graphic;
    float _currentIntensity = 0, _targetIntensity = 0, _fadeVelocity = 0;
};
