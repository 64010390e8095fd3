#include "game/menus/ModeStatRow.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/menus/GameModeCardPaletteSO.h"
#include "game/uifx/Tint.h"

COMPONENT(ModeStatRow)
void ModeStatRow::Describe(Fields& f) { FIELDS(labelText, valueText, progressFill, progressBackground, progressBarRoot, iconImage); }

void ModeStatRow::Setup(const ModeStatData& stat) {
    SetText(labelText, stat.Label);
    SetText(valueText, stat.Value.empty() ? "—" : stat.Value);
    if (progressBarRoot) progressBarRoot->SetActive(stat.FillAmount >= 0);
    if (progressBarRoot && progressFill && stat.FillAmount >= 0) progressFill->fillAmount = Clamp01(stat.FillAmount);
    if (!iconImage) return;
    iconImage->sprite = stat.Icon;
    iconImage->gameObject->SetActive(bool(stat.Icon));
}

void ModeStatRow::ApplyPalette(const GameModeCardPaletteSO& palette) {
    Tint(labelText, palette.statLabelText);
    Tint(valueText, palette.statValueText);
    Tint(progressFill, palette.progressFill);
    Tint(progressBackground, palette.progressBackground);
    Tint(iconImage, palette.icon);
}
