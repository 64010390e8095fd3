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
    void ActivatePowerUp(PowerUpBaseSO* powerUp);         // one that was collected and waits
    void Update(float deltaTime, float realDeltaTime);    // once per frame of play
    void ResetAll();                                      // ends all of them, without an event for each

    const std::vector<ActivePowerUp>& GetActivePowerUps() const { return _active; }   // in the order in which they began
    bool IsPowerUpActive(const PowerUpBaseSO* powerUp) const { return Running(powerUp); }
    float GetPowerUpTimeLeft(const PowerUpBaseSO* powerUp) const;   // 0 when it doesn't run
    int GetPowerUpCount(const PowerUpBaseSO* powerUp) const;        // of those that wait
    std::vector<PowerUpBaseSO*> GetCollectedPowerUps() const;       // that wait, each kind once

    bool ForceAutoActivateAll = true;                     // off: a timed one waits until it is activated

    Event<PowerUpBaseSO*> OnPowerUpCollected;             // a timed one
    Event<PowerUpBaseSO*> OnPowerUpActivated, OnPowerUpDeactivated;
    Event<PowerUpBaseSO*, float> OnPowerUpTimerChanged;   // every frame: the seconds left
    Event<PowerUpBaseSO*> OnPowerUpRefreshed;             // it was active already, and its timer restarts
    Event<> OnPowerUpListChanged;                         // the waiting ones have changed, or all were reset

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
