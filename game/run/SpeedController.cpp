#include "game/run/SpeedController.h"
#include "game/core/DebugModifier.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/run/GameplayConfigSO.h"

SpeedController::SpeedController(float baseSpeed, IScrollService* scroll) : _baseSpeed(baseSpeed), _scroll(scroll) { ApplyToScrollService(); }

float SpeedController::EffectiveScrollSpeed() const {
    float base = DebugModifier::Instance().MoveSpeedOverride.value_or(_baseSpeed);
    return base * CompositeMultiplier() * GameplayModifierManager::Multiplier(GameplayModifierType::SpeedMultiplier);
}

void SpeedController::SetBaseSpeed(float unitsPerSecond) {
    _baseSpeed = unitsPerSecond;
    ApplyToScrollService();
}

void SpeedController::UpdateDynamicBase(float runTime, const GameplayConfigSO* config, float sessionMultiplier) {
    if (!config) return;
    float speed = (config->baseMoveSpeed + config->speedIncreaseCurve.Evaluate(runTime) + config->speedIncreasePerSecond * runTime) * sessionMultiplier;
    SetBaseSpeed(config->maxMoveSpeed > 0 ? std::min(speed, config->maxMoveSpeed) : speed);
}

void SpeedController::SetMultiplier(std::string_view key, float factor) {
    _multipliers.Set(key.empty() ? "Global" : key, factor);
    ApplyToScrollService();
}

void SpeedController::RemoveMultiplier(std::string_view key) {
    if (_multipliers.Remove(key)) ApplyToScrollService();
}

void SpeedController::ClearMultipliers() {
    _multipliers.Clear();
    ApplyToScrollService();
}

void SpeedController::ApplyToScrollService() const {
    if (_scroll) _scroll->SetSpeed(EffectiveScrollSpeed());
}

void ScrollServiceAdapter::SetSpeed(float unitsPerSecond) {
    if (ScrollService::Instance) ScrollService::Instance->SetSpeed(unitsPerSecond);
}
