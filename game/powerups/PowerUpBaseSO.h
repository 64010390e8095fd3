// Something the player picks up in the level that helps for a moment. The kinds are in PowerUps.h; the PowerUpManager starts
// and ends them.
#pragma once
#include "engine/draw/sprite.h"

class IRun;

class PowerUpBaseSO : public Asset {
public:
    std::string powerUpName;
    Ref<Sprite> icon;

    virtual bool IsInstant() const { return false; }      // an instant one has no timer
    virtual void Activate(IRun& run) = 0;      // a call while it is active restarts its timer
    virtual void Deactivate(IRun&) {}
    void Describe(Fields& f) { FIELDS(powerUpName, icon); }
};

class TimedPowerUpBaseSO : public PowerUpBaseSO {
public:
    float duration = 5;                                   // seconds of play

    virtual float Duration() const { return duration; }
    virtual bool RunsOnRealTime() const { return false; } // true for a power-up that stops game time
    void Describe(Fields& f) { PowerUpBaseSO::Describe(f); FIELDS(duration); }
};

class InstantPowerUpBaseSO : public PowerUpBaseSO {
public:
    bool IsInstant() const final { return true; }
};
