#include "game/hud/HUDDistanceModule.h"
#include "engine/base/time.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/run/GameplayManager.h"

COMPONENT(HUDDistanceModule)
void HUDDistanceModule::Describe(Fields& f) {
    FIELDS(distanceText, scoreText, scoreTextMasked, marathonView, showAsMeters, roundMeters, suffix, numberFormat, tweenDuration, useUnscaledTime);
    SHOW(_marathonMode);
}

void HUDDistanceModule::SetMarathonMode(bool enabled) {
    _marathonMode = enabled;
    if (marathonView) marathonView->SetActive(enabled);
}

double HUDDistanceModule::GetTargetValue() const {
    auto* run = GameplayManager::Instance.get();
    if (!run) return 0;
    int target = run->EffectiveScoreToAdvance();
    return !_marathonMode && target > 0 ? std::min(run->Score, target) : run->Score;
}

std::string HUDDistanceModule::FormatValue(double value) const {
    if (!_marathonMode && !showAsMeters) return std::to_string(int64_t(value));
    double shown = _marathonMode || roundMeters ? std::round(value) : std::nearbyint(value * 10) / 10;
    const std::string text = FillIn("{0:" + numberFormat + "}", shown);
    return _marathonMode ? text : text + suffix;
}

void HUDDistanceModule::Display(double value) {
    _visualCurrent = value;
    std::string text = FormatValue(value);
    SetText(distanceText, text);
    if (showAsMeters) SetScoreDisplay(text);
}

void HUDDistanceModule::SetScoreDisplay(const std::string& value) {
    SetText(scoreText, value);
    SetText(scoreTextMasked, value);
}

void HUDDistanceModule::UpdateImmediate() {
    StopTween();
    Display(GetTargetValue());
}

void HUDDistanceModule::StartTween() {
    if (std::abs(_visualCurrent - GetTargetValue()) < 0.5) return UpdateImmediate();
    _tweenStart = _visualCurrent;
    _tweenElapsed = 0;
    _isTweening = true;
}

void HUDDistanceModule::Update() {
    float dt = useUnscaledTime ? Time::unscaledDeltaTime : Time::deltaTime;
    if (!_isTweening || dt <= 0) return;
    _tweenElapsed += dt;
    if (_tweenElapsed >= tweenDuration) return UpdateImmediate();
    double left = 1 - _tweenElapsed / tweenDuration;
    Display(_tweenStart + (GetTargetValue() - _tweenStart) * (1 - left * left));
}
