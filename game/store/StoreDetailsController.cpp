#include "game/store/StoreDetailsController.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/economy/PriceFormatter.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/store/ProductInfoBuilder.h"
#include "game/uifx/PriceTag.h"

COMPONENT(StoreDetailsController)
void StoreDetailsController::Describe(Fields& f) { FIELDS(detailsGroup, descriptionText, effectText, buyButton, buyButtonLabel, buySpinner, buyKey, maxedKey); }

void StoreDetailsController::ShowDetails(const ProductEntry& product) {
    RefreshDetails(product);
    if (detailsGroup) detailsGroup->SetVisible(true);
}

void StoreDetailsController::HideDetails() {
    if (detailsGroup) detailsGroup->SetVisible(false);
    if (buyButton) buyButton->gameObject->SetActive(false);
    if (buySpinner) buySpinner->SetActive(false);         // its template may have left it on
}

void StoreDetailsController::RefreshDetails(const ProductEntry& product) {
    SetText(descriptionText, product.descriptionKey.empty() ? "" : Localize(product.descriptionKey));
    if (effectText) {
        effectText->text = product.IsMaxed() ? product.upgradeDefinition->EffectInWords(product.GetUpgradeLevel()) : product.GetEffectPerLevel();
        effectText->gameObject->SetActive(!effectText->text.empty());
    }
    const int price = ProductInfoBuilder::Build(product).price;
    if (buyButton) {
        buyButton->gameObject->SetActive(true);
        buyButton->interactable = product.CanPurchase(0, false, {}, product.GetUpgradeLevel());
        DimUnlessAffordable(*buyButton, {price, product.Currency()});
    }
    SetText(buyButtonLabel, product.IsMaxed() ? Localize(maxedKey) : Localize(buyKey) + " " + PriceFormatter::FormatWith(product.Currency(), price));
}

void StoreDetailsController::BeginPurchaseUI() {
    if (buySpinner) buySpinner->SetActive(true);
    if (buyButton) buyButton->interactable = false;
    SetText(buyButtonLabel, "...");
}

void StoreDetailsController::EndPurchaseUI() {
    if (buySpinner) buySpinner->SetActive(false);
    if (buyButton) buyButton->interactable = true;
    SetText(buyButtonLabel, Localize(buyKey));
}
