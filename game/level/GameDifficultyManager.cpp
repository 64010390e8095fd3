#include "game/level/GameDifficultyManager.h"
#include "engine/base/time.h"
#include "game/core/Logger.h"
#include "game/core/Saturate.h"
#include "game/profile/PlayerManager.h"

COMPONENT(GameDifficultyManager)
ASSET(DifficultyProfileSO)
ASSET(DifficultySettingsSO)

void DifficultyProfileSO::Describe(Fields& f) { FIELDS(min, max, curve, collapseSpeedMultiplier, collapseStartGapMultiplier); }
void DifficultyProfileSO::OnValidate() { max = std::max(max, min); }

float DifficultyProfileSO::Evaluate(float normalizedProgress) const {
    float t = Clamp01(normalizedProgress);
    if (!curve.Empty()) t = Clamp01(curve.Evaluate(t));
    return min + t * (max - min);
}

void DifficultySettingsSO::Describe(Fields& f) {
    FIELDS(defaultProfile, beginnerProfile, veteranProfile, beginnerStarThreshold, veteranStarThreshold, beginnerRunsFallback, veteranRunsFallback,
           useRunsFallbackForVeteran, difficultyReductionOnDeath, maxDeathPenalty, deathPenaltyDecayPerSecond, maxPenaltyDecayDeltaTime,
           pauseDifficultyDuringTimeFreeze, endlessDistanceToFullDifficulty);
}
void DifficultySettingsSO::OnValidate() { veteranStarThreshold = std::max(veteranStarThreshold, beginnerStarThreshold); }

void GameDifficultyManager::Describe(Fields& f) {
    FIELDS(settings);
    SHOW(_currentDifficulty, _deathPenalty, _profileSource, _currentTier, _startScore, _lastScore, _lastScoreDelta, _lastTargetDistance, _lastTimeElapsed,
         _lastBaseDifficulty, _lastEffectivePenalty);
}

void GameDifficultyManager::Awake() {
    if (Instance) return Destroy(gameObject);
    Instance = this;
    if (!settings) Logger::LogError("DifficultySettingsSO is not assigned on GameDifficultyManager. Falling back to emergency hardcoded settings.", Tags::Debug);
    ResetDifficulty();
}

// ---- which profile ----

ExperienceTier GameDifficultyManager::EvaluatePlayerTier() const {
    auto* player = PlayerManager::Instance.get();
    if (!player || !settings) return player ? ExperienceTier::Veteran : ExperienceTier::Normal;   // without thresholds everyone counts as a veteran
    int stars = player->GetTotalStars();
    if (stars >= settings->veteranStarThreshold) return ExperienceTier::Veteran;
    if (stars >= settings->beginnerStarThreshold) return ExperienceTier::Normal;
    int runs = player->GetTotalRunsAllModes();
    if (settings->useRunsFallbackForVeteran && runs >= settings->veteranRunsFallback) return ExperienceTier::Veteran;
    return runs >= settings->beginnerRunsFallback ? ExperienceTier::Normal : ExperienceTier::Beginner;
}

AdaptiveDifficultyDebugInfo GameDifficultyManager::GetAdaptiveDebugInfo() const {
    AdaptiveDifficultyDebugInfo info{.CurrentTier = _currentTier};
    if (auto* player = PlayerManager::Instance.get()) {
        info.TotalStars = player->GetTotalStars();
        info.TotalRuns = player->GetTotalRunsAllModes();
    }
    if (settings) {
        info.BeginnerStarThreshold = settings->beginnerStarThreshold;
        info.VeteranStarThreshold = settings->veteranStarThreshold;
        info.BeginnerRunsFallback = settings->beginnerRunsFallback;
        info.VeteranRunsFallback = settings->veteranRunsFallback;
        info.UseRunsFallbackForVeteran = settings->useRunsFallbackForVeteran;
    }
    if (_currentTier == ExperienceTier::Veteran) return info;
    const bool isBeginner = _currentTier == ExperienceTier::Beginner;
    const int stars = isBeginner ? info.BeginnerStarThreshold : info.VeteranStarThreshold, runs = isBeginner ? info.BeginnerRunsFallback : info.VeteranRunsFallback;
    info.NextTier = isBeginner ? ExperienceTier::Normal : ExperienceTier::Veteran;
    info.MissingStarsForNextTier = std::max(0, stars - info.TotalStars);
    info.MissingRunsForNextTier = std::max(0, runs - info.TotalRuns);
    info.HasRunsPathForNextTier = runs > 0 && (isBeginner || info.UseRunsFallbackForVeteran);
    return info;
}

void GameDifficultyManager::ResolveProfile() {
    using Source = DifficultyProfileSource;
    Ref<DifficultyProfileSO> beginner, veteran, usual;
    if (settings) {
        beginner = settings->beginnerProfile;
        veteran = settings->veteranProfile;
        usual = settings->defaultProfile;
    }
    auto use = [this](const Ref<DifficultyProfileSO>& profile, Source source) {
        _activeProfile = profile;
        _profileSource = source;
    };
    _currentTier = EvaluatePlayerTier();
    if (_currentTier == ExperienceTier::Beginner && beginner) use(beginner, Source::BeginnerOverride);
    else if (_currentTier == ExperienceTier::Veteran && veteran) use(veteran, Source::VeteranOverride);
    else if (_requestedProfile) use(_requestedProfile, Source::Requested);
    else if (usual) use(usual, Source::Default);
    else use(nullptr, Source::Missing);
}

void GameDifficultyManager::ApplyProfile(DifficultyProfileSO* profile) {
    _requestedProfile = profile;
    ResolveProfile();
    _missingProfileWarningEmitted = false;
    if (_profileSource == DifficultyProfileSource::Missing)
        Logger::LogError("ApplyProfile called with null profile and no defaultProfile assigned. Difficulty will stay at 0 until a profile is assigned.", Tags::Debug);
    else if (!profile && _profileSource == DifficultyProfileSource::Default && Logger::IsInfoEnabled())
        Logger::LogInfo("ApplyProfile(null) — falling back to defaultProfile '" + _activeProfile->name + "'.", Tags::Debug);
    ResetDifficulty();
}

// ---- how hard it is now ----

void GameDifficultyManager::ResetDifficulty(float initialScore) {
    _currentDifficulty = _lastBaseDifficulty = _activeProfile ? _activeProfile->min : 0;
    _startScore = _lastScore = initialScore;
    _runStartTime = _lastUpdateTime = Time::unscaledTime;
    _lastScoreDelta = _lastTargetDistance = _lastTimeElapsed = _lastEffectivePenalty = _deathPenalty = 0;
}

bool GameDifficultyManager::IsDifficultyPaused() const { return settings && settings->pauseDifficultyDuringTimeFreeze && Time::timeScale <= 0; }

void GameDifficultyManager::UpdateDifficulty(float currentScore, float normalizedProgress) {
    double now = Time::unscaledTime, since = std::exchange(_lastUpdateTime, now);
    if (IsDifficultyPaused()) return;

    float seconds = Clamp(float(now - since), 0.f, settings ? settings->maxPenaltyDecayDeltaTime : 0.25f);
    if (settings && settings->deathPenaltyDecayPerSecond > 0) _deathPenalty = std::max(0.f, _deathPenalty - seconds * settings->deathPenaltyDecayPerSecond);

    _lastScore = currentScore;
    _lastTargetDistance = normalizedProgress;
    _lastTimeElapsed = float(std::max(0.0, now - _runStartTime));
    _lastScoreDelta = std::max(0.f, currentScore - _startScore);

    if (!_activeProfile) {
        if (!std::exchange(_missingProfileWarningEmitted, true)) Logger::LogError("No active difficulty profile assigned. Difficulty will stay at 0.", Tags::Debug);
        _lastBaseDifficulty = _lastEffectivePenalty = _currentDifficulty = 0;
        return;
    }
    float least = _activeProfile->min;
    _lastBaseDifficulty = _activeProfile->Evaluate(normalizedProgress);
    _lastEffectivePenalty = std::min(_deathPenalty, std::max(0.f, _activeProfile->max - least));
    _currentDifficulty = std::max(least, _lastBaseDifficulty - _lastEffectivePenalty);
}

void GameDifficultyManager::OnLifeLost() {
    if (settings && settings->difficultyReductionOnDeath > 0)
        _deathPenalty = std::min(settings->maxDeathPenalty, _deathPenalty + settings->difficultyReductionOnDeath);
}

float GameDifficultyManager::GetEndlessDifficultyProgress(float distance) const {
    float full = settings ? settings->endlessDistanceToFullDifficulty : 0;
    if (full > 0) return Clamp01(std::max(0.f, distance) / full);
    Logger::LogError("Endless difficulty ramp is disabled because EndlessDistanceToFullDifficulty is not configured.", Tags::Debug);
    return 0;
}
