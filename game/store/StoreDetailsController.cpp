#include "game/store/StoreDetailsController.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/economy/PriceFormatter.h"
#include "game/store/ProductInfoBuilder.h"

COMPONENT(StoreDetailsController)
void StoreDetailsController::Describe(Fields& f) { FIELDS(detailsGroup, descriptionText, buyButton, buyButtonLabel, buySpinner, welcome, buyKey, maxedKey); }

void StoreDetailsController::ShowDetails(const ProductEntry& product) {
    RefreshDetails(product);
    SetVisible(true);
}

void StoreDetailsController::HideDetails() {
    SetVisible(false);
    if (buyButton) buyButton->gameObject->SetActive(false);
}

void StoreDetailsController::SetVisible(bool visible) {
    if (welcome) welcome->SetActive(!visible);
    if (detailsGroup) detailsGroup->SetVisible(visible);
}

void StoreDetailsController::RefreshDetails(const ProductEntry& product) {
    if (descriptionText) descriptionText->text = product.descriptionKey.empty() ? "" : Localize(product.descriptionKey);
    if (buyButton) {
        buyButton->gameObject->SetActive(true);
        buyButton->interactable = product.CanPurchase(0, false, {}, product.GetUpgradeLevel());
    }
    if (!buyButtonLabel) return;
    const std::string price = PriceFormatter::FormatWith(product.Currency(), ProductInfoBuilder::Build(product).price);
    buyButtonLabel->text = product.IsMaxed() ? Localize(maxedKey) : Localize(buyKey) + " " + price;
}

void StoreDetailsController::BeginPurchaseUI() {
    if (buySpinner) buySpinner->SetActive(true);
    if (buyButton) buyButton->interactable = false;
    if (buyButtonLabel) buyButtonLabel->text = "...";
}

void StoreDetailsController::EndPurchaseUI() {
    if (buySpinner) buySpinner->SetActive(false);
    if (buyButton) buyButton->interactable = true;
    if (buyButtonLabel) buyButtonLabel->text = Localize(buyKey);
}
