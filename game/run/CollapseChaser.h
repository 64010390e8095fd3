// The collapsing wall behind the player. It keeps pace with the scrolling world and gains whenever the world is slower
// than its chase speed; a dash wins distance back. Where the rules forbid dashes, it gains only while a hit or a fall
// slows the world. Everything is measured along the scrolled distance.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class CollapseConfigSO : public Asset {
public:
    float chaseSpeed = 7;                                 // world units per second. The wall is never slower
    float worldPace = 0;                                  // the wall is never slower than this share of the world's speed, without boosts and slowdowns
    float startingGap = 15, maxGap = 25;                  // how far the wall is behind the player. With a maxGap of 0 or below, there is no limit
    float startDelay = 3;                                 // the wall waits for this many seconds
    float hitSlowMultiplier = 0.3f, hitSlowDuration = 1;  // the world slows down after a hit, so that the wall gains
    float fallSlowMultiplier = 0.15f, fallSlowDuration = 2;
    float warningGap = 8, criticalGap = 3, deathGap = 0;
    Ref<Template> visualPrefab;                           // carries a CollapseVisualController; without it a plain line is drawn
    void Describe(Fields& f);
};

class CollapseChaser {
public:
    Event<> OnPlayerCaught;
    Event<float> OnGapChanged;                            // raised when the whole number of the gap has changed
    Event<bool> OnWarningChanged, OnCriticalChanged;

    void Configure(CollapseConfigSO* config) { _cfg = config; }
    void Begin(float initialScrollDistance);
    void Reset();                                         // does not raise OnGapChanged
    void Tick(float dt, float scrollDistance);
    void GiveUp() { _hasGivenUp = true; }                 // stops the wall where it is: the player has got away
    void OnPlayerHit();
    void OnPlayerFall();

    float Gap() const { return _gap; }
    float NormalizedGap() const;                          // 1 at the starting gap or beyond
    float CollapseWorldX() const;
    float EffectiveChaseSpeed() const;
    static bool IsSwitchedOff();                          // true if a developer has switched it off
    bool IsStarted() const { return _started; }
    bool IsActive() const { return _active; }
    bool IsWarning() const { return _isWarning; }
    bool IsCritical() const { return _isCritical; }
    CollapseConfigSO* CurrentConfig() const { return _cfg.get(); }
    void Describe(Fields& f);

private:
    float ReferenceStartingGap() const;
    void Slow(float multiplier, float duration);
    void SetGap(float gap, float scrollDistance);

    Ref<CollapseConfigSO> _cfg;
    float _gap = 0, _lastGap = 0;
    float _collapseDistance = 0, _prevScrollDistance = 0;
    float _startDelayTimer = 0, _hitSlowTimer = 0;
    bool _started = false, _active = false, _hitSlowActive = false, _isWarning = false, _isCritical = false, _hasGivenUp = false;
};
