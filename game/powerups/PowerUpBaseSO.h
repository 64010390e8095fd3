// Something the player picks up in the level that helps for a moment. The kinds are in PowerUps.h; the PowerUpManager starts
// and ends them.
#pragma once
#include "engine/draw/sprite.h"

class IRun;
class SoundEventSO;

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
    Ref<SoundEventSO> endSound;                           // played when the time is up, for players who look at the road

    virtual float Duration() const { return duration; }
    virtual bool RunsOnRealTime() const { return false; } // true for a power-up that stops game time
    void Describe(Fields& f);
};

class InstantPowerUpBaseSO : public PowerUpBaseSO {
public:
    bool IsInstant() const final { return true; }
};
