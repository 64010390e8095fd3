#include "game/store/StorePurchaseService.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/economy/Price.h"
#include "game/profile/PlayerManager.h"
#include "game/store/IAPManager.h"
#include "game/store/ProductInfoBuilder.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"

COMPONENT(StorePurchaseService)
void StorePurchaseService::Describe(Fields& f) { FIELDS(refusedSound); }

void StorePurchaseService::Refuse(const std::string& title, const std::string& why) {
    PlaySfx(refusedSound.get());
    ShowScreen(ScreenNames::Dialog, DialogArgs{.Title = title, .Message = why});
}

void StorePurchaseService::Purchase(const ProductEntry* product) {
    if (!PlayerManager::Instance) return;
    if (!product) return Refuse(Localize("DIALOG_ERROR"), Localize("STORE_PRODUCT_NOT_FOUND"));
    if (!product->CanPurchase(0, false, {}, product->GetUpgradeLevel())) return Refuse(product->GetDisplayName(), Localize("STORE_NOT_FOR_SALE"));

    const ProductInfo info = ProductInfoBuilder::Build(*product);
    const Price price{info.price, product->Currency()};
    if (!price.CanAfford()) return Refuse(Localize("STORE_NO_FUNDS_TITLE"), LocalizeFormat("STORE_NO_FUNDS_MSG", price.GetFormattedPrice()));
    OnPurchaseBegin();
    const std::string gain = product->GetGain(), what = gain.empty() ? info.itemName : LocalizeFormat("STORE_GAIN", info.itemName, gain);
    DialogArgs question{.Title = Localize("DIALOG_CONFIRM_TITLE"), .Message = LocalizeFormat("STORE_CONFIRM_MSG", what, price.GetFormattedPrice())};
    question.ContentBuilder = PictureContent(product->icon.get());
    question.OnConfirm = [self = Ref(this), product = *product, price] { self->Execute(product, price); };
    question.OnCancel = [self = Ref(this)] { self->OnPurchaseEnd(); };
    ShowScreen(ScreenNames::Dialog, question);
}

void StorePurchaseService::Execute(const ProductEntry& product, const Price& price) {
    const std::string currency = price.CurrencyId() + "s", type = product.analyticsCategory.empty() ? "store" : product.analyticsCategory;
    AnalyticsManager::LogPurchaseStart(product.itemId, type, price.Cost(), currency, false);
    const TradeResult result = PlayerManager::Instance->Trade(price, [&] { return IAPManager::Instance && IAPManager::Instance->GrantRewardForProduct(product.id); });
    if (result == TradeResult::Done) {
        AnalyticsManager::LogPurchase(product.itemId, type, price.Cost(), currency, false);
        AnalyticsManager::LogCurrencySpent(currency, price.Cost(), product.itemId, type, price.GetPlayerCurrencyAmount());
        OnPurchaseSuccess(product);
    } else {
        const std::string reason = result == TradeResult::TooExpensive ? "Not enough " + currency : "Nothing was granted";
        AnalyticsManager::LogPurchaseFail(product.itemId, reason);
        OnPurchaseFailed(reason);
    }
    OnPurchaseEnd();
}
