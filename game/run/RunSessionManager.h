// What belongs to a whole run and outlives its levels: the gameplay scene is loaded anew for each of them.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/LevelRunStarContext.h"

// It is replaced as a whole when a run begins, so every field starts with the value below. Only the manager changes it.
struct RunSession {
    std::string RunId;                                               // 16 hexadecimal characters
    int SessionScore = 0;                                            // the score with the modifiers' multiplier
    float SessionRunTime = 0;                                        // seconds of the completed levels, and of tries that the player broke off
    int SessionBaseCoins = 0;                                        // the coins without the upgrades' bonus
    int SessionGems = 0;                                             // the next level's wallet starts with them
    int LevelsCompleted = 0;
    float LevelSpeedMultiplier = 1;
    float SessionPetCharge = 0;
    int SessionLives = -1;                                           // the lives that the next level starts with; -1 for none
    int TotalLivesLost = 0, MaxHardStreak = 0, TotalBreathers = 0, TotalSegmentsSpawned = 0;
    std::string CurrentSegmentTag, CurrentPrefabName;
    int LastLevelStarsEarned = 0, LastCompletedLevelIndex = -1;
};

class RunSessionManager final : public Component, public RunSession {
public:
    static inline Ref<RunSessionManager> Instance;
    static RunSessionManager& Ensure();                              // during a run there always is one

    // ---- read everywhere, changed only here ----
    bool RunActive = false;
    LevelRunStarContext LastStarContext;                             // belongs to the last completed level, whose run may be over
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

    int ComputeCoinsWithGlobalBonus(int baseCoins) const;            // the coins that the run pays out for `baseCoins`

    void Awake() override;
    void Describe(Fields& f);
};
