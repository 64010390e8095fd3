#include "game/menus/GameModeDefinitionSO.h"
#include "engine/draw/sprite.h"
#include "game/menus/GameModeCardPaletteSO.h"
#include "game/menus/ModeCard.h"

ASSET(ModeStatDisplaySO)
void ModeStatDisplaySO::Describe(Fields& f) { FIELDS(stat, labelKey, format, valueSuffix, icon, showProgressBar, maxSource, maxValue); }

ASSET(GameModeDefinitionSO)
void GameModeDefinitionSO::Describe(Fields& f) {
    FIELDS(mode, nameKey, descriptionKey, icon, palette, badge, statsToDisplay, usesDedicatedLevel, dedicatedLevelIndex, usesRandomLevel, requiresUnlock,
           lockedReasonKey);
}
