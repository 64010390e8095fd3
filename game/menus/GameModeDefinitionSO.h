// A mode as the mode selection offers it: what its card says, and in which level its run starts.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/GameplayState.h"
#include "game/profile/AchievementStat.h"

class GameModeCardPaletteSO;
class ModeBadgeSO;
class Sprite;

ENUM(StatDisplayFormat, Number, ProgressFraction, Distance, Time)
ENUM(StatMaxSource, Fixed, LevelCount, TotalModifiers)

// One statistic of the mode, as a row of its card.
class ModeStatDisplaySO final : public Asset {
public:
    AchievementStat stat = AchievementStat::TotalRuns;
    std::string labelKey;
    StatDisplayFormat format = StatDisplayFormat::Number;
    std::string valueSuffix;                              // it follows a distance. If empty, it is m
    Ref<Sprite> icon;
    bool showProgressBar = false;                         // the bar shows how much of the maximum is reached
    StatMaxSource maxSource = StatMaxSource::Fixed;
    float maxValue = 0;                                   // it is used if the maximum is fixed
    void Describe(Fields& f);
};

class GameModeDefinitionSO final : public Asset {
public:
    GameMode mode = GameMode::LevelRun;
    std::string nameKey, descriptionKey;
    Ref<Sprite> icon;
    Ref<GameModeCardPaletteSO> palette;
    Ref<ModeBadgeSO> badge;
    std::vector<Ref<ModeStatDisplaySO>> statsToDisplay;   // without any, the mode has no card
    // Where it is run: in one level, in any that is unlocked, or where the player chooses.
    bool usesDedicatedLevel = false;
    int dedicatedLevelIndex = 0;
    bool usesRandomLevel = false;
    bool requiresUnlock = false;                          // only for the endless mode: it is locked until all levels are unlocked
    std::string lockedReasonKey;
    void Describe(Fields& f);
};
