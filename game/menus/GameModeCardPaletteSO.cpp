#include "game/menus/GameModeCardPaletteSO.h"

ASSET(GameModeCardPaletteSO)
void GameModeCardPaletteSO::Describe(Fields& f) {
    FIELDS(primary, secondary, backgroundStart, backgroundEnd, titleText, descriptionText, statLabelText, statValueText, frame, glow, divider, icon,
           progressFill, progressBackground, lockedOverlay, lockedText);
}
