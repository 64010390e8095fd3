// The movement of the run's world: its speed, the distance scrolled so far, and that of the last frame.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/GameplayState.h"

class ScrollService : public Component, public IGameplayStateListener {
public:
    static inline Ref<ScrollService> Instance;            // the service of the current run
    Event<float> OnDistanceMilestone;                     // every 100 units
    Event<bool> OnPauseStateChanged;
    Event<float> OnSpeedChanged;

    void Initialize(float initialBaseSpeed);              // has to be called once
    float Speed() const { return _baseSpeed; }            // units per second
    void SetSpeed(float value);
    float EffectiveSpeed() const { return std::max(0.f, _baseSpeed); }
    float Distance() const { return float(_distance); }
    float LastFrameDelta() const { return _lastFrameDelta; }
    float SessionTime() const;                            // seconds of real time since the start or the last reset

    bool IsPaused() const { return _paused; }
    void Pause();
    void Resume();
    void SetPaused(bool value) { value ? Pause() : Resume(); }
    void AddDistance(float value);
    void ResetDistance();                                 // also resets the pause and the session time
    void ResetDistanceOnly();
    void OnGameplayStateChanged(GameplayState state) override;

    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    void MoveTo(double distance);
    float _baseSpeed = 8, _lastFrameDelta = 0;
    double _distance = 0, _sessionStartTime = 0;
    int _lastMilestone = -1;                              // the number of the last milestone that was reported
    bool _paused = false, _initialized = false;
};

// ---- the world's current movement, in a run or behind a menu ----
float ScrolledDistance();                                 // units since the level began
float WorldStep();                                        // units in this frame
float WorldSpeed();                                       // units per second, also while the run is suspended
bool WorldMoves();                                        // false while the run is suspended, and while the player runs out at a level's end
