// What belongs to a whole run and outlives its levels: the gameplay scene is loaded anew for each of them.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/RunResult.h"

class RunSessionManager final : public Component {
public:
    static inline Ref<RunSessionManager> Instance;
    static RunSessionManager& Ensure();                              // during a run there always is one

    // ---- read everywhere, changed only here ----
    bool RunActive = false;
    std::string RunId;                                               // 16 hexadecimal characters
    int SessionScore = 0;                                            // with the modifiers' score multiplier
    float SessionRunTime = 0;                                        // of the completed levels, and of tries that the player broke off
    int SessionBaseCoins = 0;                                        // before the upgrades' coin bonus
    int SessionGems = 0;                                             // the next level's wallet starts with them
    int LevelsCompleted = 0;
    float LevelSpeedMultiplier = 1;
    float SessionPetCharge = 0;
    int SessionLives = -1;                                           // carried to the next level; -1: none
    int TotalLivesLost = 0, MaxHardStreak = 0, TotalBreathers = 0, TotalSegmentsSpawned = 0;
    std::string CurrentSegmentTag, CurrentPrefabName;
    int LastLevelStarsEarned = 0, LastCompletedLevelIndex = -1;
    LevelRunStarContext LastStarContext;
    bool HasPreservedLives() const { return SessionLives >= 0; }

    Event<> OnRunBegan, OnRunEnded;

    void BeginRun();
    void EndRun();

    // ---- these count only while a run is active ----
    void AddScore(int value);
    void AddBaseCoins(int value);
    void AddGems(int value);
    void AddRunTime(float seconds);
    void AddLevelCompleted(float levelTimeSeconds);

    void ApplyLevelSpeedIncrease(float percent);
    void SetPetCharge(float charge01);
    void SetLives(int lives);
    void IncrementLivesLost() { TotalLivesLost++; }
    void TrackHardStreak(int currentStreak);
    void IncrementBreathers() { TotalBreathers++; }
    void IncrementSegmentsSpawned() { TotalSegmentsSpawned++; }
    void SetCurrentSegment(const std::string& segmentTag, const std::string& prefabName);
    void RecordLevelStars(int levelIndex, int stars, const LevelRunStarContext& context);

    int ComputeCoinsWithGlobalBonus(int baseCoins) const;            // what the run pays out for them

    void Awake() override;
    void Describe(Fields& f);
};
