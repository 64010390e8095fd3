// The run's one measure of motion: the world speed, the distance scrolled so far and in the last frame.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

enum class GameplayState : int;

class ScrollService : public Component {
public:
    Event<float> OnDistanceMilestone;                     // every 100 units
    Event<bool> OnPauseStateChanged;
    Event<float> OnSpeedChanged;

    void Initialize(float initialBaseSpeed);              // once
    float Speed() const { return _baseSpeed; }
    void SetSpeed(float value);
    float EffectiveSpeed() const { return _baseSpeed > 0 ? _baseSpeed : 0; }
    float Distance() const { return float(_distance); }
    float LastFrameDelta() const { return _lastFrameDelta; }
    float SessionTime() const;

    void Pause();
    void Resume();
    void SetPaused(bool value) { value ? Pause() : Resume(); }
    bool IsPaused() const { return _paused; }
    void AddDistance(float value);
    void ResetDistance();
    void ResetDistanceOnly();
    void OnGameplayStateChanged(GameplayState state);

    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    void ReportMilestone(double from);
    float _baseSpeed = 8, _lastFrameDelta = 0;
    double _distance = 0, _sessionStartTime = 0;
    int _lastMilestone = -1;
    bool _paused = false, _initialized = false;
};
