// What the store says about the selected product, and the button that buys it.
#pragma once
#include "engine/scene/component.h"

class Button;
class CanvasGroup;
class Text;
struct ProductEntry;

class StoreDetailsController final : public Component {
public:
    void ShowDetails(const ProductEntry& product);
    void RefreshDetails(const ProductEntry& product);     // also updates them while they are hidden
    void HideDetails();
    void BeginPurchaseUI();                               // disables the button until EndPurchaseUI
    void EndPurchaseUI();
    Button* BuyButton() const { return buyButton.get(); }
    void Describe(Fields& f);
private:
    Ref<CanvasGroup> detailsGroup;
    Ref<Text> descriptionText, effectText, buyButtonLabel;
    Ref<Button> buyButton;
    Ref<GameObject> buySpinner;
    std::string buyKey = "BTN_BUY", maxedKey = "LABEL_MAX_LEVEL";
};
