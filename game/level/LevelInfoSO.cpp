#include "game/level/LevelInfoSO.h"
#include "engine/base/text.h"
#include "game/core/calls.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelStarConfigSO.h"

const std::string& LevelInfoSO::Id() const { return Trim(id).empty() ? name : id; }
const std::string& LevelInfoSO::LevelName() const { return Trim(levelName).empty() ? name : levelName; }
std::string LevelInfoSO::AsGoal(int unpaid) const {
    const bool isPayable = GetPlayerCurrencyAmount() + unpaid >= Cost();
    const std::string goal = isPayable ? Localize("LEVEL_CAN_UNLOCK", "You can unlock {0} now") : Localize("LEVEL_TO_UNLOCK", "To unlock next: {0}  {1}");
    std::string place = Localize(LevelName());
    for (size_t i; (i = place.find(' ')) != std::string::npos;) place.replace(i, 1, "\u00A0");   // no line ends within the name
    return FillIn(goal, place, GetFormattedPrice());
}

ASSET(LevelInfoSO)
ASSET(LevelListSO)
void LevelInfoSO::Describe(Fields& f) {
    PricedAsset::Describe(f);
    FIELDS(id, levelName, goalKey, icon, levelConfig, starConfig, color);
}
void LevelListSO::Describe(Fields& f) { FIELDS(levels); }
