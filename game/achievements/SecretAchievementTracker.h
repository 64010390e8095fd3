// Watches each run for secret achievements, which aren't listed until they are reached.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include <deque>

struct RunResult;

class SecretAchievementTracker final : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    void WatchRun();
    void HandleGameStarted();
    void HandleCurrencyCollected(const std::string& id, int amount);
    void HandleLifeLost();
    void HandleResult(const RunResult& run);
    void HandleEnemyKilled();

    bool _sessionActive = false;                          // from the level's start to its end, whichever that is
    int _sessionCoinsCollected = 0, _sessionCollisions = 0;
    float _sessionTime = 0;                               // seconds of game time since the level began
    std::deque<float> _recentKillTimes;                   // times as _sessionTime counts them
    Subscriptions _heard, _events;                        // _events: of the current run
};
