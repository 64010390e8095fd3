// Writes on its label what something costs. The colour says whether the player can pay it, also when his wallet changes.
#pragma once
#include "engine/base/event.h"
#include "game/economy/Price.h"

class Button;
class Text;

class PriceTag final : public Component {
public:
    void Show(const Price& price);

    void OnEnable() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    void OnAmountChanged(const std::string&, int) { ShowAffordable(); }
    void ShowAffordable();

    Color affordableColor, tooDearColor;
    Price _price;
    Subscriptions _heard;                                 // the player's wallet
};

void DimUnlessAffordable(Button& button, const Price& price);   // a tap can still tell the player what is missing
