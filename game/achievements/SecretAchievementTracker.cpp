#include "game/achievements/SecretAchievementTracker.h"
#include "engine/base/time.h"
#include "game/achievements/AchievementManager.h"
#include "game/core/IRun.h"
#include "game/core/RunResult.h"

namespace {
constexpr float GhostTime = 60;                           // seconds without a coin
constexpr int StormCoins = 100;
constexpr int GlitchLives = 5;
constexpr float TracedWithin = 3;                         // seconds of play, so without the countdown
constexpr float KILL_WINDOW = 10;
constexpr size_t KILL_THRESHOLD = 10;

void UnlockSecret(const char* id) { if (AchievementManager::Instance) AchievementManager::Instance->TryUnlockById(id); }
}

COMPONENT(SecretAchievementTracker)
void SecretAchievementTracker::Describe(Fields& f) { SHOW(_sessionActive, _sessionCoinsCollected, _sessionCollisions, _sessionTime); }

void SecretAchievementTracker::OnEnable() {
    _heard.Add(IRun::OnGameplayManagerCreated, this, &SecretAchievementTracker::WatchRun);
    _heard.Add(IRun::OnResult, this, &SecretAchievementTracker::HandleResult);
    WatchRun();
}

void SecretAchievementTracker::OnDisable() {
    _heard.Clear();
    _events.Clear();
}

void SecretAchievementTracker::WatchRun() {
    _events.Clear();
    _sessionActive = false;
    IRun* run = IRun::Current();
    if (!run) return;
    GameplayEventBus& events = run->Events;
    _events.Add(events.OnGameStarted, this, &SecretAchievementTracker::HandleGameStarted);
    _events.Add(events.OnCurrencyCollected, this, &SecretAchievementTracker::HandleCurrencyCollected);
    _events.Add(events.OnLifeLost, this, &SecretAchievementTracker::HandleLifeLost);
    _events.Add(events.OnEnemyKilled, this, &SecretAchievementTracker::HandleEnemyKilled);
}

void SecretAchievementTracker::HandleGameStarted() {
    _sessionActive = true;
    _sessionCoinsCollected = _sessionCollisions = 0;
    _sessionTime = 0;
    _recentKillTimes.clear();
}

void SecretAchievementTracker::Update() {
    if (!_sessionActive) return;
    float before = std::exchange(_sessionTime, _sessionTime + Time::deltaTime);
    if (_sessionCoinsCollected == 0 && before < GhostTime && _sessionTime >= GhostTime) UnlockSecret("ghost_in_the_system");
}

void SecretAchievementTracker::HandleCurrencyCollected(const std::string& id, int amount) { if (id == "coin") _sessionCoinsCollected += amount; }

void SecretAchievementTracker::HandleLifeLost() {
    _sessionCollisions++;
    if (IRun::Current() && IRun::Current()->RunTime <= TracedWithin) UnlockSecret("trace_detected");
}

// A level counts the same whether the player completes, loses or leaves it. A lesson doesn't count.
void SecretAchievementTracker::HandleResult(const RunResult& run) {
    if (!std::exchange(_sessionActive, false) || !run.reports) return;
    if (run.level.completed && _sessionCoinsCollected == 0) UnlockSecret("silent_runner");
    if (_sessionCoinsCollected >= StormCoins) UnlockSecret("packet_storm");
    if (_sessionCollisions >= GlitchLives) UnlockSecret("glitch_master");
}

void SecretAchievementTracker::HandleEnemyKilled() {
    if (!_sessionActive) return;
    _recentKillTimes.push_back(_sessionTime);
    while (_sessionTime - _recentKillTimes.front() > KILL_WINDOW) _recentKillTimes.pop_front();
    if (_recentKillTimes.size() >= KILL_THRESHOLD) UnlockSecret("system_panic");
}
