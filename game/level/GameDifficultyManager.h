// The run's difficulty as one number: it follows the level's profile, and gives way for a while to a player who loses lives.
#pragma once
#include "game/level/DifficultyProfileSO.h"

ENUM(ExperienceTier, Beginner, Normal, Veteran)
ENUM(DifficultyProfileSource, Requested, Default, BeginnerOverride, VeteranOverride, Missing)

class GameDifficultyManager : public Component {
public:
    static inline Ref<GameDifficultyManager> Instance;

    float CurrentDifficulty() const { return _currentDifficulty; }
    void ApplyProfile(DifficultyProfileSO* profile);      // at the start of a level; the player's tier may replace it
    void ResetDifficulty(float initialScore = 0);
    void UpdateDifficulty(float currentScore, float normalizedProgress);
    void OnLifeLost();
    float GetEndlessDifficultyProgress(float distance) const;   // 0 to 1

    float CollapseSpeedMultiplier() const { return _activeProfile ? _activeProfile->collapseSpeedMultiplier : 1; }
    float CollapseStartGapMultiplier() const { return _activeProfile ? _activeProfile->collapseStartGapMultiplier : 1; }

    DifficultyProfileSO* ActiveProfile() const { return _activeProfile.get(); }
    DifficultyProfileSource ProfileSource() const { return _profileSource; }
    ExperienceTier CurrentTier() const { return _currentTier; }
    bool IsDifficultyPaused() const;                      // game time stands still

    Ref<DifficultySettingsSO> settings;
    void Awake() override;
    void Describe(Fields& f);
private:
    ExperienceTier EvaluatePlayerTier() const;
    void ResolveProfile();

    Ref<DifficultyProfileSO> _activeProfile, _requestedProfile;
    DifficultyProfileSource _profileSource = DifficultyProfileSource::Missing;
    ExperienceTier _currentTier = ExperienceTier::Normal;
    bool _missingProfileWarningEmitted = false;
    double _runStartTime = 0, _lastUpdateTime = 0;        // real time
    float _currentDifficulty = 0, _deathPenalty = 0;

    // What the last update saw, for the developer's overlay.
    float _startScore = 0, _lastScore = 0, _lastScoreDelta = 0, _lastTargetDistance = 0, _lastTimeElapsed = 0;
    float _lastBaseDifficulty = 0, _lastEffectivePenalty = 0;
};
