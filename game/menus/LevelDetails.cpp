#include "game/menus/LevelDetails.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/profile/PlayerManager.h"
#include "game/uifx/PriceTag.h"

COMPONENT(LevelDetails)
void LevelDetails::Describe(Fields& f) { FIELDS(numberText, levelNameText, goalText, priceText, conditions, noStarsNote); }

void LevelDetails::Show(int index, const LevelInfoSO& level) {
    SetText(numberText, FillIn(Localize("LEVEL_NUMBER", "Level {0}"), index + 1));
    SetText(levelNameText, Localize(level.LevelName()));
    SetText(goalText, LocalizeOr(level.goalKey, ""));
    if (priceText) priceText->Show(level);
    ShowConditions(level);
}

void LevelDetails::ShowConditions(const LevelInfoSO& level) {
    size_t row = 0;
    auto* player = PlayerManager::Instance.get();
    const bool givesStars = !player || player->SelectedGameMode == GameMode::LevelRun;
    if (noStarsNote) noStarsNote->SetActive(!givesStars);
    const int count = givesStars && level.starConfig ? int(level.starConfig->conditions.size()) : 0;
    for (int i = 0; i < count && row < conditions.size(); i++) {
        const StarConditionSO* condition = level.starConfig->GetCondition(i);
        if (!condition) continue;
        GameObject& shown = *conditions[row++];
        shown.SetActive(true);
        Image* icon = shown.GetComponentInChildren<Image>();
        icon->sprite = condition->icon;
        icon->color = condition->iconTint;
        shown.GetComponentInChildren<Text>()->text = condition->GetDescription();
    }
    for (; row < conditions.size(); row++) conditions[row]->SetActive(false);
}
