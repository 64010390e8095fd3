// How hard a level gets, and the settings that bend it to the player.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"

class DifficultyProfileSO : public Asset {
public:
    float min = 0, max = 3;                               // at the start and at the end of the level
    Curve curve;                                          // its course between them, over progress 0 to 1; a straight line without keys
    float collapseSpeedMultiplier = 1, collapseStartGapMultiplier = 1;

    float Evaluate(float normalizedProgress) const;
    void OnValidate() override;
    void Describe(Fields& f);
};

class DifficultySettingsSO : public Asset {
public:
    Ref<DifficultyProfileSO> defaultProfile;              // when the level asks for none
    Ref<DifficultyProfileSO> beginnerProfile, veteranProfile;   // in place of the level's
    int beginnerStarThreshold = 3, veteranStarThreshold = 12;
    int beginnerRunsFallback = 5, veteranRunsFallback = 40;     // runs that count for a player with few stars
    bool useRunsFallbackForVeteran = true;

    float difficultyReductionOnDeath = 0.25f;             // for each life lost
    float maxDeathPenalty = 1;
    float deathPenaltyDecayPerSecond = 0.05f;
    float maxPenaltyDecayDeltaTime = 0.25f;
    bool pauseDifficultyDuringTimeFreeze = true;
    float endlessDistanceToFullDifficulty = 3000;

    void OnValidate() override;
    void Describe(Fields& f);
};
