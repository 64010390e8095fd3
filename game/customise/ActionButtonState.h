// What the customisation screen's large button offers for the card in the middle.
#pragma once
#include "game/economy/Price.h"

struct ActionButtonState {
    std::string Text, SubText;                            // SubText: a price, or nothing
    bool Interactable = false, Visible = false;
    bool IsSelected = false;                              // it is in use already
    Price Cost = {};                                      // what a press asks the player to pay
};
inline const ActionButtonState HiddenButton;
