// Fades the effect of a shader in and out, over a screen or a part of it: its `_Intensity`. On real time.
#pragma once
#include "engine/base/curve.h"
#include "engine/ui/graphic.h"
#include <optional>

class UIScreenFX final : public Component {
public:
    void PlayIn(std::optional<float> customIntensity = {}, std::optional<float> customDuration = {});
    void PlayOut(std::optional<float> customDuration = {});
    void StartFX(float from, float to, float duration);
    float GetCurrentIntensity() const;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { End(); }
    void Describe(Fields& f);
private:
    Routine Fade(float duration);
    void Show(float part);
    void End();                                           // a fade that is interrupted is at its end, too
    bool Knows(const char* property) const;

    Ref<Graphic> image;                                   // none: the one beside it
    float targetIntensity = 1, inDuration = 0.35f, outDuration = 0.35f;
    Curve ease = Curve::EaseInOut();
    bool clearsOnEnable = false;                          // true: once enabled, the effect fades out, and its image is switched off
    float _defaultAlpha = 1;
    float _from = 0, _to = 0;                             // the intensities of the fade
    bool _fades = false;
    RoutineHandle _routine;
};
