// The achievements: each is an asset, and the database lists them by game mode.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/GameplayState.h"
#include "game/profile/AchievementStat.h"

class BaseRewardConfigSO;
class Sprite;

class AchievementDefinitionSO final : public Asset {
public:
    std::string id;                                       // the profile keeps achievements by this id
    std::string nameKey, descriptionKey;                  // default: "ACHIEVEMENT_" + id, and the name's key + "_GOAL"
    Ref<Sprite> icon;
    AchievementStat stat = AchievementStat::TotalRuns;    // counted only in the game mode that lists the achievement
    float threshold = 0;                                  // the value that the stat has to reach
    Ref<BaseRewardConfigSO> reward;                       // may be missing
    std::string gpgAchievementId;                         // the id of the achievement in the games service
    void OnValidate() override;
    void Describe(Fields& f);
};

class AchievementDatabaseSO final : public Asset {
public:
    using List = std::vector<Ref<AchievementDefinitionSO>>;
    List levelRunAchievements, endlessAchievements, modifiersAchievements;
    List secretAchievements;                              // reached by what happens in a run, not by a stat
    Ref<AchievementDefinitionSO> metaAchievement;         // unlocks when all the others are

    int Count() const;
    const List* GetAchievements(GameMode mode) const;     // nullptr for an unknown mode
    AchievementDefinitionSO* Get(const std::string& id) const;   // may be nullptr
    std::vector<AchievementDefinitionSO*> Definitions() const;   // all achievements without missing ones, in the order of the lists
    void Describe(Fields& f);
};
