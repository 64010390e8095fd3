#include "game/run/GameplayConfigSO.h"
#include "game/core/Logger.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/LevelSegmentSpawner.h"
#include "game/level/background/BackgroundManager.h"
#include "game/pet/PetFollower.h"
#include "game/run/CollapseChaser.h"
#include "game/run/FallOutDetector.h"
#include "game/uifx/CurrencyRewardSequence.h"

ASSET(GameplayConfigSO)
ASSET(VfxConfigSO)

void GameplayConfigSO::Describe(Fields& f) {
    FIELDS(startingLives, maxLives, baseMoveSpeed, maxMoveSpeed, speedIncreasePerSecond, speedIncreaseCurve, levelSpeedIncreasePercent,
           scorePerTick, autoAdvanceOnScoreThreshold, scoreToAdvance, continueCountdownTime, reviveInvincibilityDuration, countdownReadyDuration,
           categoryChances, levelGeneratorConfig, backgroundManagerConfig, fallOutConfig, collapseConfig, vfxConfig, playerPrefab, petPrefab,
           petConfig);
}
void VfxConfigSO::Describe(Fields& f) {
    FIELDS(coinPickupFxConfig, backgroundDimFade, matrixRainPrefab, matrixRainDuration, backgroundDimTarget, enableSlowMotion, slowMotionScale,
           slowMotionDuration, blockPlayerInput, inputBlockDuration, defaultVfxTtl, spineVfxTtl, defaultMaxPoolSize);
}

const VfxConfigSO& GameplayConfigSO::Vfx() const {
    static const VfxConfigSO defaults;
    return vfxConfig ? *vfxConfig : defaults;
}

float GameplayConfigSO::LevelDistance(float speedFactor) const {
    const float distance = float(scoreToAdvance), start = baseMoveSpeed, end = std::sqrt(start * start + 2 * speedIncreasePerSecond * distance);
    const float first = start * speedFactor, last = end * speedFactor;
    if (maxMoveSpeed <= 0 || last <= maxMoveSpeed) return distance * speedFactor;
    // The speed reaches its limit on the way.
    const float seconds = 2 * distance / (start + end), rise = std::max(0.f, maxMoveSpeed - first);
    const float lost = rise > 0 ? rise * rise * seconds / (last - first) / 2 : 0;
    return std::min(distance * speedFactor, std::max(distance, maxMoveSpeed * seconds - lost));
}

void GameplayConfigSO::OnValidate() {
    startingLives = std::max(1, startingLives);
    maxLives = std::max(startingLives, maxLives);
    scoreToAdvance = std::max(0, scoreToAdvance);
    scorePerTick = std::max(1, scorePerTick);
    baseMoveSpeed = std::max(1.f, baseMoveSpeed);
    maxMoveSpeed = std::max(0.f, maxMoveSpeed);
    if (maxMoveSpeed > 0) maxMoveSpeed = std::max(baseMoveSpeed, maxMoveSpeed);
    levelSpeedIncreasePercent = std::max(0.f, levelSpeedIncreasePercent);
    if (!categoryChances) Logger::LogWarning("[GameplayConfigSO] CategorySpawnChancesSO nie jest przypisany!");
}

void DebugGameConfigHolder::LogDebugModeIfActive() {
    if (!IsDebugMode()) return Logger::LogInfo("Debug mode is OFF. Using normal config.", Tags::Debug);
    Logger::LogInfo("Debug mode is ACTIVE. Config loaded from DebugGameConfigHolder.", Tags::Debug);
    Logger::LogInfo("Loaded config: " + DebugConfig->name, Tags::Debug);
}
