#include "game/run/RunSessionManager.h"
#include "engine/base/random.h"
#include "game/core/Saturate.h"
#include "game/core/SingleInstance.h"
#include "game/economy/UpgradeManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include <cstdio>

COMPONENT(RunSessionManager)

void RunSessionManager::Describe(Fields& f) {
    SHOW(RunActive, RunId, SessionScore, SessionRunTime, SessionBaseCoins, SessionGems, LevelsCompleted, LevelSpeedMultiplier, SessionPetCharge, SessionLives,
         TotalLivesLost, MaxHardStreak, TotalBreathers, TotalSegmentsSpawned, CurrentSegmentTag, CurrentPrefabName);
}

RunSessionManager& RunSessionManager::Ensure() {
    if (!Instance) (new GameObject("RunSessionManager"))->AddComponent<RunSessionManager>();
    return *Instance;
}

void RunSessionManager::Awake() { BecomeInstance(this); }

void RunSessionManager::BeginRun() {
    static_cast<RunSession&>(*this) = {};
    const int first = Random::NewSeed(), second = Random::NewSeed();   // compilers differ in the order of arguments
    char id[17];
    std::snprintf(id, sizeof id, "%08x%08x", unsigned(first), unsigned(second));
    RunId = id;
    RunActive = true;
    OnRunBegan();
}

void RunSessionManager::EndRun() {
    if (!RunActive) return;
    RunActive = false;
    SessionLives = -1;
    OnRunEnded();
}

void RunSessionManager::AddScore(int value) {
    if (!RunActive || value <= 0) return;
    float gained = GameplayModifierManager::Multiplier(GameplayModifierType::ScoreMultiplier) * float(value);
    if (gained > 0 && gained < 0x1p31f) SessionScore = SaturatingAdd(SessionScore, RoundHalfEven(gained));   // a value that doesn't fit is ignored
}

void RunSessionManager::AddBaseCoins(int value) {
    if (RunActive) SessionBaseCoins = SaturatingAdd(SessionBaseCoins, std::max(0, value));
}

void RunSessionManager::AddGems(int value) {
    if (RunActive) SessionGems = SaturatingAdd(SessionGems, std::max(0, value));
}

void RunSessionManager::AddRunTime(float seconds) {
    if (RunActive) SessionRunTime += std::max(0.f, seconds);
}

void RunSessionManager::AddLevelCompleted(float levelTimeSeconds) {
    if (!RunActive) return;
    LevelsCompleted++;
    AddRunTime(levelTimeSeconds);
}

void RunSessionManager::ApplyLevelSpeedIncrease(float percent) {
    if (percent > 0) LevelSpeedMultiplier *= 1 + percent;
}

void RunSessionManager::SetPetCharge(float charge01) { SessionPetCharge = Clamp01(charge01); }
void RunSessionManager::SetLives(int lives) { SessionLives = std::max(0, lives); }
void RunSessionManager::TrackHardStreak(int currentStreak) { MaxHardStreak = std::max(MaxHardStreak, currentStreak); }

void RunSessionManager::SetCurrentSegment(const std::string& segmentTag, const std::string& prefabName) {
    CurrentSegmentTag = segmentTag;
    CurrentPrefabName = prefabName;
}

void RunSessionManager::RecordLevelStars(int levelIndex, int stars, const LevelRunStarContext& context) {
    LastCompletedLevelIndex = levelIndex;
    LastLevelStarsEarned = stars;
    LastStarContext = context;
}

int RunSessionManager::ComputeCoinsWithGlobalBonus(int baseCoins) const {
    return RoundHalfEven(UpgradeManager::Multiplier(UpgradeIds::DataCompression, 0.01f) * float(baseCoins));
}
