// The tuning of a run: lives, speed, target, the revive offer, and the templates and settings of what runs in it.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"

class BackgroundManagerConfigSO;
class CategorySpawnChancesSO;
class CollapseConfigSO;
class CurrencyRewardSequenceConfigSO;
class FallOutConfigSO;
class LevelGeneratorConfigSO;
class PetConfigSO;

// The effects of a run as a whole.
class VfxConfigSO final : public Asset {
public:
    Ref<CurrencyRewardSequenceConfigSO> coinPickupFxConfig;          // how collected coins fly to their counter
    float backgroundDimFade = 0.35f;                                 // seconds in which the background gets its light back at the end of a level

    // These have no effect: what happens at the end of a level is set in OutroSettingsSO.
    Ref<Template> matrixRainPrefab;
    float matrixRainDuration = 3, backgroundDimTarget = 0.4f;
    bool enableSlowMotion = true;
    float slowMotionScale = 0.35f, slowMotionDuration = 0.6f;
    bool blockPlayerInput = true;
    float inputBlockDuration = 0, defaultVfxTtl = 4, spineVfxTtl = 0.2f;
    int defaultMaxPoolSize = 8;
    void Describe(Fields& f);
};

class GameplayConfigSO final : public Asset {
public:
    int startingLives = 3, maxLives = 5;                             // both are without the upgrade for more lives

    float baseMoveSpeed = 8;                                         // world units per second
    float maxMoveSpeed = 0;                                          // with 0, there is no limit
    float speedIncreasePerSecond = 0.1f;
    Curve speedIncreaseCurve;                                        // this is added to the speed, over the time of the run
    float levelSpeedIncreasePercent = 0;                             // 0.1 makes every next level 1.1 times as fast and long

    int scorePerTick = 1;                                            // has no effect
    bool autoAdvanceOnScoreThreshold = true;
    int scoreToAdvance = 0;                                          // with 0, the level has no target
    float LevelDistance(float speedFactor) const;                    // the target at another speed: every level takes equally long

    float continueCountdownTime = 7;                                 // times in seconds, as all that follow
    float reviveInvincibilityDuration = 3;
    float countdownReadyDuration = 1;

    Ref<CategorySpawnChancesSO> categoryChances;
    Ref<LevelGeneratorConfigSO> levelGeneratorConfig;
    Ref<BackgroundManagerConfigSO> backgroundManagerConfig;
    Ref<FallOutConfigSO> fallOutConfig;
    Ref<CollapseConfigSO> collapseConfig;                            // without it nothing chases the player
    Ref<VfxConfigSO> vfxConfig;                                      // without it, the effects have defaults
    Ref<Template> playerPrefab;
    Ref<Template> petPrefab;                                         // without it, there are no pets in the run
    Ref<PetConfigSO> petConfig;

    const VfxConfigSO& Vfx() const;                                  // the authored effects, or defaults

    void OnValidate() override;
    void Describe(Fields& f);
};

// Lets a developer play the gameplay scene with another configuration than its own.
struct DebugGameConfigHolder {
    static inline Ref<GameplayConfigSO> DebugConfig;
    static bool IsDebugMode() { return bool(DebugConfig); }
    static void LogDebugModeIfActive();
};
