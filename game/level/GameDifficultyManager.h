// The run's difficulty as one number: it follows the level's profile, and is lower for a while after the player loses lives.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"
#include <optional>

// The difficulty of a level, and the settings that adapt it to the player.
class DifficultyProfileSO : public Asset {
public:
    float min = 0, max = 3;                               // the difficulty at the start and at the end of the level
    Curve curve;                                          // from min to max, over progress 0 to 1; linear without keys
    float collapseSpeedMultiplier = 1, collapseStartGapMultiplier = 1;

    float Evaluate(float normalizedProgress) const;
    void OnValidate() override;
    void Describe(Fields& f);
};

class DifficultySettingsSO : public Asset {
public:
    Ref<DifficultyProfileSO> defaultProfile;              // it is used when the level asks for none
    Ref<DifficultyProfileSO> beginnerProfile, veteranProfile;   // replace the level's profile
    int beginnerStarThreshold = 3, veteranStarThreshold = 12;
    int beginnerRunsFallback = 5, veteranRunsFallback = 40;     // runs after which a player with few stars also reaches the next tier
    bool useRunsFallbackForVeteran = true;

    float difficultyReductionOnDeath = 0.25f;             // this is taken off for each life lost
    float maxDeathPenalty = 1;
    float deathPenaltyDecayPerSecond = 0.05f;
    float maxPenaltyDecayDeltaTime = 0.25f;
    bool pauseDifficultyDuringTimeFreeze = true;
    float endlessDistanceToFullDifficulty = 3000;

    void OnValidate() override;
    void Describe(Fields& f);
};

ENUM(ExperienceTier, Beginner, Normal, Veteran)
ENUM(DifficultyProfileSource, Requested, Default, BeginnerOverride, VeteranOverride, Missing)

// The player's tier, and what he is missing for the next one.
struct AdaptiveDifficultyDebugInfo {
    ExperienceTier CurrentTier = ExperienceTier::Normal;
    std::optional<ExperienceTier> NextTier;
    int TotalStars = 0, TotalRuns = 0;
    int BeginnerStarThreshold = 0, VeteranStarThreshold = 0, BeginnerRunsFallback = 0, VeteranRunsFallback = 0;
    bool UseRunsFallbackForVeteran = false;
    int MissingStarsForNextTier = 0, MissingRunsForNextTier = 0;
    bool HasRunsPathForNextTier = false;
};

class GameDifficultyManager : public Component {
public:
    static inline Ref<GameDifficultyManager> Instance;

    float CurrentDifficulty() const { return _currentDifficulty; }
    void ApplyProfile(DifficultyProfileSO* profile);      // has to be called at the start of a level. The player's tier may replace the profile
    void ResetDifficulty(float initialScore = 0);
    void UpdateDifficulty(float currentScore, float normalizedProgress);
    void OnLifeLost();
    float GetEndlessDifficultyProgress(float distance) const;   // 0 to 1

    float CollapseSpeedMultiplier() const { return _activeProfile ? _activeProfile->collapseSpeedMultiplier : 1; }
    float CollapseStartGapMultiplier() const { return _activeProfile ? _activeProfile->collapseStartGapMultiplier : 1; }

    DifficultyProfileSO* ActiveProfile() const { return _activeProfile.get(); }
    DifficultyProfileSource ProfileSource() const { return _profileSource; }
    ExperienceTier CurrentTier() const { return _currentTier; }
    ExperienceTier EvaluatePlayerTier() const;            // counts the player's stars, or his runs as long as he has few stars
    AdaptiveDifficultyDebugInfo GetAdaptiveDebugInfo() const;
    bool IsDifficultyPaused() const;                      // true while game time stands still

    // ---- for the developer's tools ----
    DifficultyProfileSO* RequestedProfile() const { return _requestedProfile.get(); }   // the profile that the level asks for, or nullptr
    bool IsMissingProfile() const { return _profileSource == DifficultyProfileSource::Missing; }
    bool IsBeginnerOverrideActive() const { return _profileSource == DifficultyProfileSource::BeginnerOverride; }
    bool IsVeteranOverrideActive() const { return _profileSource == DifficultyProfileSource::VeteranOverride; }
    float DeathPenalty() const { return _deathPenalty; }
    float MaxDeathPenalty() const { return settings ? settings->maxDeathPenalty : 0; }
    float EndlessDistanceToFullDifficulty() const { return settings ? settings->endlessDistanceToFullDifficulty : 0; }
    // Input and results of the last update.
    float StartScore() const { return _startScore; }
    float LastScore() const { return _lastScore; }
    float LastScoreDelta() const { return _lastScoreDelta; }
    float LastTargetDistance() const { return _lastTargetDistance; }   // the progress, from 0 to 1
    float LastTimeElapsed() const { return _lastTimeElapsed; }
    float LastBaseDifficulty() const { return _lastBaseDifficulty; }   // the difficulty before the reduction for lost lives
    float LastEffectivePenalty() const { return _lastEffectivePenalty; }

    Ref<DifficultySettingsSO> settings;
    void Awake() override;
    void Describe(Fields& f);
private:
    void ResolveProfile();

    Ref<DifficultyProfileSO> _activeProfile, _requestedProfile;
    DifficultyProfileSource _profileSource = DifficultyProfileSource::Missing;
    ExperienceTier _currentTier = ExperienceTier::Normal;
    bool _missingProfileWarningEmitted = false;
    double _runStartTime = 0, _lastUpdateTime = 0;        // times of the real clock
    float _currentDifficulty = 0, _deathPenalty = 0;

    float _startScore = 0, _lastScore = 0, _lastScoreDelta = 0, _lastTargetDistance = 0, _lastTimeElapsed = 0;
    float _lastBaseDifficulty = 0, _lastEffectivePenalty = 0;
};
