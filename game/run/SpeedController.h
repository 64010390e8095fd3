// Turns a base speed and named factors into the speed at which the world scrolls.
#pragma once
#include "game/core/Factors.h"

class GameplayConfigSO;

class IScrollService {
public:
    virtual ~IScrollService() = default;
    virtual void SetSpeed(float unitsPerSecond) = 0;
};

// The scroll service of the current run, whichever that is.
class ScrollServiceAdapter final : public IScrollService {
public:
    void SetSpeed(float unitsPerSecond) override;
};

class SpeedController {
public:
    SpeedController(float baseSpeed, IScrollService* scroll);        // `scroll` may be nullptr and outlives this

    float EffectiveScrollSpeed() const;                              // base speed x factors x the gameplay modifiers' factor
    float CompositeMultiplier() const { return _multipliers.Product(); }
    float BaseSpeed() const { return _baseSpeed; }
    void SetBaseSpeed(float unitsPerSecond);
    void UpdateDynamicBase(float runTime, const GameplayConfigSO* config, float sessionMultiplier);

    const Factors& Multipliers() const { return _multipliers; }
    void SetMultiplier(std::string_view key, float factor);          // an empty key stands for "Global"
    void RemoveMultiplier(std::string_view key);
    void ClearMultipliers();
    void ApplyToScrollService() const;
private:
    Factors _multipliers;
    float _baseSpeed;
    IScrollService* _scroll;
};
