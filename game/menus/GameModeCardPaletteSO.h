// The colours of a mode's card.
#pragma once
#include "engine/scene/assets.h"

class GameModeCardPaletteSO final : public Asset {
public:
    Color primary{0, 1, 1, 1}, secondary;
    Color backgroundStart{0.08f, 0.18f, 0.22f, 1}, backgroundEnd{0.02f, 0.04f, 0.08f, 1};
    Color titleText, descriptionText{0.82f, 0.9f, 1, 1}, statLabelText{0.65f, 0.8f, 0.95f, 1}, statValueText;
    Color frame{0, 1, 1, 1}, glow{0, 0.9f, 1, 0.6f}, divider{0, 0.9f, 1, 0.45f}, icon;
    Color progressFill{0, 1, 1, 1}, progressBackground{1, 1, 1, 0.15f};
    Color lockedOverlay{0, 0, 0, 0.65f}, lockedText;
    void Describe(Fields& f);
};
