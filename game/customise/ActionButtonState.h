// What the customisation screen's large button offers for the card in the middle.
#pragma once
#include <string>

struct ActionButtonState {
    std::string Text, SubText;                            // SubText: a price, or nothing
    bool Interactable = false, Visible = false;
    bool IsSelected = false;                              // it is in use already
};
inline const ActionButtonState HiddenButton;
