#include "game/uifx/PriceTag.h"
#include "engine/scene/object.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/economy/CurrencyManager.h"
#include "game/uifx/Tint.h"

static constexpr Color Affordable{1, 1, 1, 1}, TooDear{0.45f, 0.5f, 0.55f, 1};

COMPONENT(PriceTag)
void PriceTag::Describe(Fields& f) { FIELDS(affordableColor, tooDearColor); }

void PriceTag::OnEnable() {
    if (auto* wallet = CurrencyManager::OfPlayer.get()) _heard.Add(wallet->OnCurrencyChanged, this, &PriceTag::OnAmountChanged);
    ShowAffordable();
}

void PriceTag::Show(const Price& price) {
    _price = price;
    GetComponent<Text>()->text = price.GetFormattedPrice();
    ShowAffordable();
}

void PriceTag::ShowAffordable() { Tint(Ref<Graphic>(GetComponent<Text>()), _price.CanAfford() ? affordableColor : tooDearColor); }

void DimUnlessAffordable(Button& button, const Price& price) { button.colors.normal = price.CanAfford() ? Affordable : TooDear; }
