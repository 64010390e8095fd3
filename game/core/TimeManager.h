// Owns the time scale: the game's own scale, times named factors, times a developer slow motion; and pauses that several
// callers may ask for at once.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/Factors.h"

class ITimeService {
public:
    virtual ~ITimeService() = default;
    virtual void PauseGame() = 0;                         // every pause needs its resume
    virtual void ResumeGame() = 0;
    virtual void ResetTimeScale() = 0;
    virtual void SetDebugSlowMo(float scale) = 0;         // from 0.01 to 1
    virtual void DisableDebugSlowMo() = 0;
    virtual float TimeScale() const = 0;
    virtual bool IsPaused() const = 0;
};

class TimeManager : public Component, public ITimeService {
public:
    static inline Ref<TimeManager> Instance;
    static constexpr float UsualPhysicsStep = 0.02f;      // seconds at scale 1: jumps are tuned with it
    static inline float PhysicsStep = UsualPhysicsStep;   // the step in use, which GameBootstrap sets for the phone

    void PauseGame() override;
    void ResumeGame() override;
    void ForceResume();                                   // ends all pauses
    void ResetTimeScale() override;

    void SetTimeScale(float scale);                       // while the game is paused, it changes the scale with which the game will go on
    void SetTimeScaleSmooth(float targetScale, float duration);   // `duration` is in real seconds
    void StopSmoothTransition() { StopRoutine(_smoothScaleRoutine); }
    void SetTimeFactor(const std::string& name, float factor);   // adds a slow motion or a freeze. Several may overlap
    void RemoveTimeFactor(const std::string& name);
    void SetDebugSlowMo(float scale) override;
    void DisableDebugSlowMo() override;

    float TimeScale() const override;                     // the engine's current scale
    float EffectiveScale() const { return TimeScale(); }
    float BaseScale() const { return _baseScale; }
    float DebugScale() const { return _debugScale; }
    bool IsPaused() const override { return _isPaused; }
    int PauseRequestCount() const { return _pauseRequestCount; }

    Event<float> OnTimeScaleChanged;
    Event<bool> OnPauseStateChanged;

    void Awake() override;
    void Describe(Fields& f);

private:
    void Apply();
    void Unpause();
    Routine SmoothScale(float target, float duration);

    float _baseScale = 1, _debugScale = 1;
    Factors _factors;
    float _previousBaseScale = 1;                         // the scale to return to after the pause
    bool _isPaused = false;
    int _pauseRequestCount = 0;
    RoutineHandle _smoothScaleRoutine;
};
