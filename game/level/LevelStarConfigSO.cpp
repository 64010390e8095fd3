#include "game/level/LevelStarConfigSO.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "game/core/ContentList.h"

ASSET(LevelStarConfigSO)
void LevelStarConfigSO::Describe(Fields& f) { FIELDS(conditions); }

int LevelStarConfigSO::MaxStars() const {
    return int(std::ranges::count_if(conditions, [](auto& condition) { return bool(condition); }));
}

int LevelStarConfigSO::Evaluate(const LevelRunStarContext& level) const {
    return int(std::ranges::count_if(conditions, [&](auto& condition) { return condition && condition->Evaluate(level); }));
}

StarConditionSO* LevelStarConfigSO::GetCondition(int index) const { return EntryAt(conditions, index); }

std::string LevelStarConfigSO::DescribeResults(const LevelRunStarContext& level) const {
    if (conditions.empty()) return "(no conditions)";
    std::string results;
    for (int i = 0; const StarConditionSO* condition = GetCondition(i); i++)
        results += Format("{0}★{1} {2}: {3}", i ? " | " : "", i + 1, TypeName(typeid(*condition).name()), condition->Evaluate(level) ? "✓" : "✗");
    return results;
}
