// The progress of the level: a bar with a runner on it, a flag behind its end that pulses when the gate is near and shines once the
// way there is safe, and chevrons that move towards it. Hidden in the endless mode, which has no end. On real time.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class Graphic;
class Image;
class RawImage;
class RectTransform;
class Slider;

class HUDProgressModule final : public Component {
public:
    void StartUpdates();
    void StopAllLocalRoutines();
    void SetMarathonMode(bool enabled);
    void UpdateProgress(float target, bool immediate);    // 0 to 1
    void Celebrate(bool isOver);                          // lets the flag shine: nothing dangerous comes any more

    void OnDisable() override { StopAllLocalRoutines(); }
    void Describe(Fields& f);

private:
    RectTransform* GetTrack() const;
    void EnsureRunnerMarkerSetup();
    void SetProgress(float value);
    void UpdateDecor(float progress, bool flash);
    void UpdateRunnerMarker(float progress);
    void UpdateFinishPulse(float progress);
    void TriggerGlowFlash();
    void BlendGlow(float strength);
    Routine SmoothProgress(float target);
    Routine ScrollChevrons();
    Routine FlashGlow();
    Routine ReachFlag();

    Ref<Slider> progressBar;                              // used without a fill
    Ref<Image> progressFill;
    Ref<RectTransform> trackRect;                         // the runner moves on it. By default, it is the bar
    Ref<RawImage> chevrons;
    Ref<RectTransform> runnerMarker, finishFlag;
    Ref<RectTransform> finishGlow;                        // it shines behind the flag
    std::vector<Ref<Graphic>> glowTargets;
    bool hideOnFull = false, smooth = true;
    float lerpSpeed = 6, chevronsSpeed = 0.6f;            // lerpSpeed is per second, chevronsSpeed in widths of their texture per second
    float finishPulseThreshold = 0.9f, finishPulseScale = 1.12f, finishPulseDuration = 0.25f;   // the duration is that of each half of a pulse
    Gradient colorGradient;                               // the colour of the fill, by progress
    Color glowColor{1, 0.5f, 1, 1};
    float glowFlashDuration = 0.18f;

    float _displayedProgress = -1;                        // -1: nothing was shown yet
    bool _marathonMode = false;
    RoutineHandle _smoothRoutine, _chevronsRoutine, _finishPulseRoutine, _glowFlashRoutine, _arrivalRoutine;
    std::vector<Color> _glowBase;                         // the colours to which the glow returns after the flash; empty when there is none
};
