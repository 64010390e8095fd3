#include "game/hud/LevelCompleteObjectiveRow.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/level/StarConditionSO.h"
#include "game/uifx/Tint.h"

COMPONENT(LevelCompleteObjectiveRow)
void LevelCompleteObjectiveRow::Describe(Fields& f) {
    FIELDS(conditionIcon, checkmarkIcon, titleText, detailText, checkPassSprite, checkFailSprite, passColor, failColor);
}

void LevelCompleteObjectiveRow::Setup(const StarConditionSO* condition, const LevelRunStarContext& context, bool passed) {
    const Color& color = passed ? passColor : failColor;
    if (conditionIcon) {
        conditionIcon->sprite = condition ? condition->icon : nullptr;
        Tint(conditionIcon, condition ? condition->iconTint : Color{});
        conditionIcon->gameObject->SetActive(bool(conditionIcon->sprite));
    }
    const std::string title = condition ? ToUpper(condition->GetTitle()) : "";
    if (titleText) {
        titleText->text = title;
        Tint(titleText, color);
    }
    if (detailText) {
        detailText->text = condition ? condition->GetProgressDetail(context) : "";
        Tint(detailText, color);
        detailText->gameObject->SetActive(!Trim(detailText->text).empty() && detailText->text != title);
    }
    if (checkmarkIcon) {
        checkmarkIcon->sprite = passed ? checkPassSprite : checkFailSprite;
        Tint(checkmarkIcon, color);
        checkmarkIcon->gameObject->SetActive(checkPassSprite || checkFailSprite);
    }
}
