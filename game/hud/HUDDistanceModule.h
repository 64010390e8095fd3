// The counter of the run: metres, animated at each change, or the plain score. In the endless mode there is no target.
#pragma once
#include "engine/scene/component.h"

class Text;

class HUDDistanceModule final : public Component {
public:
    bool ShowAsMeters() const { return showAsMeters; }
    void SetMarathonMode(bool enabled);
    void UpdateImmediate();
    void StartTween();                                    // counts towards the run's distance, which may go on growing
    void StopTween() { _isTweening = false; }
    void SetScoreDisplay(const std::string& value);

    void Update() override;
    void OnDisable() override { StopTween(); }
    void Describe(Fields& f);

private:
    double GetTargetValue() const;                        // the run's distance, up to the level's target
    std::string FormatValue(double value) const;
    void Display(double value);

    Ref<Text> distanceText, scoreText, scoreTextMasked;   // scoreText and scoreTextMasked always show the same
    Ref<GameObject> marathonView;                         // shown only in the endless mode
    bool showAsMeters = true, roundMeters = true;
    std::string suffix = " m", numberFormat = "N0";
    float tweenDuration = 0.15f;
    bool useUnscaledTime = false;

    double _visualCurrent = 0, _tweenStart = 0;
    float _tweenElapsed = 0;
    bool _isTweening = false, _marathonMode = false;
};
