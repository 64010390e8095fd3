// The power-ups of a run: counts what is collected, starts it, and ends it when its time is over.
#pragma once
#include "engine/base/event.h"
#include "game/powerups/PowerUpBaseSO.h"
#include <vector>

class PowerUpManager {
public:
    struct ActivePowerUp {
        Ref<PowerUpBaseSO> powerUp;
        float timer;                                      // seconds left
    };

    explicit PowerUpManager(IRun& run) : _run(run) {}

    void CollectPowerUp(PowerUpBaseSO* powerUp);
    void ActivatePowerUp(PowerUpBaseSO* powerUp);         // starts one that was collected and waits
    void Update(float deltaTime, float realDeltaTime);    // once per frame of play
    void ResetAll();                                      // ends all power-ups, without an event for each

    const std::vector<ActivePowerUp>& GetActivePowerUps() const { return _active; }   // in the order in which they began
    bool IsPowerUpActive(const PowerUpBaseSO* powerUp) const { return Running(powerUp); }
    float GetPowerUpTimeLeft(const PowerUpBaseSO* powerUp) const;   // 0 if it isn't running
    int GetPowerUpCount(const PowerUpBaseSO* powerUp) const;        // counts those that wait
    std::vector<PowerUpBaseSO*> GetCollectedPowerUps() const;       // lists each waiting kind once

    bool ForceAutoActivateAll = true;                     // when off, a timed power-up waits until it is activated

    Event<PowerUpBaseSO*> OnPowerUpCollected;             // only raised for a timed power-up
    Event<PowerUpBaseSO*> OnPowerUpActivated, OnPowerUpDeactivated;
    Event<PowerUpBaseSO*, float> OnPowerUpTimerChanged;   // passes the seconds that are left, in every frame
    Event<PowerUpBaseSO*> OnPowerUpRefreshed;             // raised when an active power-up is collected again, so that its timer restarts
    Event<> OnPowerUpListChanged;                         // raised when the waiting ones have changed, or all were reset

private:
    struct Held { Ref<PowerUpBaseSO> powerUp; int count; };

    void SafeActivateEffect(PowerUpBaseSO* powerUp);
    const ActivePowerUp* Running(const PowerUpBaseSO* powerUp) const;
    Held& HeldOf(PowerUpBaseSO* powerUp);
    void End(PowerUpBaseSO* powerUp);

    IRun& _run;
    std::vector<ActivePowerUp> _active;
    std::vector<Held> _held;
};
