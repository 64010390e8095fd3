// The stars that a level has to give: one for each condition that the finished run meets.
#pragma once
#include "game/level/StarConditionSO.h"

class LevelStarConfigSO final : public Asset {
public:
    std::vector<Ref<StarConditionSO>> conditions = std::vector<Ref<StarConditionSO>>(3);   // places may stay empty

    int MaxStars() const;
    int Evaluate(const LevelRunStarContext& level) const;
    StarConditionSO* GetCondition(int index) const;       // nullptr where there is none
    std::string DescribeResults(const LevelRunStarContext& level) const;   // a text for the log
    void Describe(Fields& f);
};
