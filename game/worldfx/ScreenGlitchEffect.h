// Disturbs the whole picture for a moment when a life is lost. In real time, so that it ends even while the run stands still.
#pragma once
#include "engine/base/event.h"
#include "engine/draw/post.h"
#include "engine/scene/component.h"
#include <optional>

class ScreenGlitchEffect final : public Component {
public:
    float effectDuration = 0.6f, holdPeakTime = 0.1f;     // seconds in all, and until it is strongest
    bool useVolumeWeight = true;                          // both glitches have full values and are blended in; false: the values grow
    float peakWeight = 1;
    float peakScanLineJitter = 0.85f, peakVerticalJump = 0.7f, peakHorizontalShake = 0.9f, peakColorDrift = 0.65f;   // 0 to 1, as the next
    float peakDigitalIntensity = 0.95f;
    float randomVariance = 0.25f;                         // random deviation of jitter, shake and blocks, as a share of their peak

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    void WatchRun();
    void OnLifeLost();
    Routine Glitch();
    void Show(float part);
    void Restore();

    Subscriptions _heard, _run;
    RoutineHandle _routine;
    struct Picture {
        PostEffects::AnalogGlitch analog;
        PostEffects::DigitalGlitch digital;
        float weight;
    };
    std::optional<Picture> _before;                       // the effects before the glitch, while it runs
};
