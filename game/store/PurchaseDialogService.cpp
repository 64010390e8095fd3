/*
 * Leads a purchase from the first check to the notice of success or failure. The TryPurchase
 * methods check the goods and the money, then open a dialog whose confirm callback calls Buy;
 * ShowUpgradePanel does the same with a dialog of its own. Buy trades, and on success records the
 * purchase, raises the event and calls the caller's callback, in this order. The answer comes
 * after the asking method has returned, so the callbacks hold what they need themselves.
 */
#include "game/store/PurchaseDialogService.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/SoundEventSO.h"
#include "game/economy/PriceFormatter.h"
#include "game/economy/UpgradeManager.h"
#include "game/profile/CharacterData.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"
#include "game/store/ProductCatalogSO.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"

COMPONENT(PurchaseDialogService)
void PurchaseDialogService::Describe(Fields& f) { FIELDS(buttonClickSound, purchaseSuccessSound, purchaseFailedSound); }

// ---- what the player reads ----

void PurchaseDialogService::Tell(const std::string& title, const std::string& message) {
    ShowScreen(ScreenNames::Dialog, DialogArgs{.Title = title, .Message = message});
}

void PurchaseDialogService::Ask(const std::string& titleKey, const std::string& bodyKey, const Price& price, Sprite* picture, const Then& onConfirm,
                                const std::string& name) {
    PlaySfx(buttonClickSound.get());
    // The body text gets the price as its first value and the name as its second; callers without
    // a name pass an empty one. Cancelling does nothing, as nothing has been taken yet.
    ShowScreen(ScreenNames::Dialog, DialogArgs{.Title = Localize(titleKey), .Message = LocalizeFormat(bodyKey, price.GetFormattedPrice(), name),
                                               .OnConfirm = onConfirm, .OnCancel = [] {}, .ContentBuilder = PictureContent(picture)});
}

void PurchaseDialogService::ShowPurchaseConfirmation(const CharacterData* character, const Then& onConfirm) {
    if (character) Ask("UI_PURCHASE_CONFIRM_TITLE", "UI_PURCHASE_CONFIRM_BODY_CHARACTER", *character, character->icon.get(), onConfirm);
}
void PurchaseDialogService::ShowPurchaseConfirmation(const EggDefinitionSO* egg, const Then& onConfirm) {
    if (egg) Ask("UI_PURCHASE_CONFIRM_TITLE", "UI_PURCHASE_CONFIRM_BODY_EGG", egg->HatchPrice(), egg->eggIcon.get(), onConfirm);
}
// A pet without an egg shows nothing, since the overload for eggs checks for null.
void PurchaseDialogService::ShowPurchaseConfirmation(const PetData* pet, const Then& onConfirm) { if (pet) ShowPurchaseConfirmation(pet->egg.get(), onConfirm); }
void PurchaseDialogService::ShowHatchConfirmation(const EggDefinitionSO* egg, const Then& onConfirm) {
    if (egg) Ask("UI_HATCH_CONFIRM_TITLE", "UI_HATCH_CONFIRM_BODY", egg->HatchPrice(), egg->eggIcon.get(), onConfirm);
}

std::string PurchaseDialogService::CurrencyName(const Price& price) {
    return GameManager::Content().GetCurrencyDisplayName(price.CurrencyId());
}

void PurchaseDialogService::ShowNotEnoughCurrencyDialog(const std::string& currencyName) {
    PlaySfx(purchaseFailedSound.get());
    Tell(Localize("UI_NOT_ENOUGH_CURRENCY_TITLE"), LocalizeFormat("UI_NOT_ENOUGH_CURRENCY_BODY", currencyName));
}

void PurchaseDialogService::NotifyPurchaseSuccess() {
    // This also plays the click sound, before the success sound of the next call.
    ShowInfoDialog("UI_PURCHASE_SUCCESS_TITLE", "UI_PURCHASE_SUCCESS_BODY");
    NotifyPurchaseSuccessSilent();
}
void PurchaseDialogService::NotifyPurchaseSuccessSilent() {
    PlaySfx(purchaseSuccessSound.get());
    OnPurchaseSuccess();
}
void PurchaseDialogService::NotifyPurchaseFailed(const std::string& reason) {
    PlaySfx(purchaseFailedSound.get());
    // Only the dialog replaces an empty reason; the event passes it on as it came.
    Tell(Localize("UI_PURCHASE_FAIL_TITLE"), LocalizeFormat("UI_PURCHASE_FAIL_BODY", reason.empty() ? "Unknown error" : reason));
    OnPurchaseFailed(reason);
}

// ---- buying ----

bool PurchaseDialogService::CanPay(const Price& price) {
    // A refusal opens a dialog, so this is more than a query: call it once, after all silent
    // checks.
    if (price.CanAfford()) return true;
    ShowNotEnoughCurrencyDialog(CurrencyName(price));
    return false;
}

void PurchaseDialogService::Buy(const Price& price, const std::function<bool()>& give, const Then& tell, const Then& onSuccess) {
    auto* player = PlayerManager::Instance.get();
    // `give` hands over the goods and returns whether that worked. Anything but Done ends here:
    // neither `tell` nor `onSuccess` is called. Both `give` and `tell` may refer to locals of the
    // caller, so they must not be kept beyond this call.
    if (!player || player->Trade(price, give) != TradeResult::Done) return NotifyPurchaseFailed("Transaction failed");
    tell();
    NotifyPurchaseSuccessSilent();
    if (onSuccess) onSuccess();
}

void PurchaseDialogService::TryPurchaseCharacter(CharacterData* character, const Then& onSuccess) {
    auto* player = PlayerManager::Instance.get();
    // CanPay has to stay last. Earlier, a player who already owns the character could be told that
    // he lacks the money for it.
    if (!character || !player || player->IsUnlocked(character) || !CanPay(*character)) return;
    // The service and the character are captured as Ref, not as raw pointers, because the dialog
    // is answered later.
    ShowPurchaseConfirmation(character, [self = Ref(this), character = Ref(character), onSuccess] {
        self->Buy(*character, [&] { return PlayerManager::Instance->Unlock(character.get()); }, [&] {
            AnalyticsManager::LogCharacterUnlocked(character->characterName, "purchase", character->Cost());
            character->TellSpent(character->characterName, "character");
        }, onSuccess);
    });
}

void PurchaseDialogService::TryPurchaseSkin(SkinData* skin, const Then& onSuccess) {
    auto* player = PlayerManager::Instance.get();
    if (!skin || !player || player->IsUnlocked(skin) || !CanPay(*skin)) return;
    // Skins are the one case here that hands Ask a name, for the second value of the body text.
    Ask("UI_PURCHASE_CONFIRM_TITLE", "UI_PURCHASE_CONFIRM_BODY_SKIN", *skin, skin->icon.get(), [self = Ref(this), skin = Ref(skin), onSuccess] {
        self->Buy(*skin, [&] { return PlayerManager::Instance->Unlock(skin.get()); }, [&] {
            AnalyticsManager::LogPurchase(skin->SkinName(), "skin", skin->Cost(), skin->CurrencyId(), false);
            skin->TellSpent(skin->SkinName(), "skin");
        }, onSuccess);
    }, skin->DisplayName());
}

void PurchaseDialogService::TryPurchaseEgg(PetData* pet, const Then& onSuccess) {
    auto* player = PlayerManager::Instance.get();
    const EggDefinitionSO* egg = pet ? pet->egg.get() : nullptr;
    // An egg that the player's pet progress already has is not sold again; the call then ends
    // without a dialog.
    if (!egg || !player || player->PetProgress().GetEgg(egg->eggId) || !CanPay(egg->HatchPrice())) return;
    ShowPurchaseConfirmation(egg, [self = Ref(this), egg = Ref(egg), onSuccess] {
        auto& eggs = PlayerManager::Instance->PetProgress();
        // Read once on confirming, so that the trade, the analytics and the record of the spending
        // use the same price.
        const Price price = egg->HatchPrice();
        self->Buy(price, [&] { return eggs.AddEgg(egg->eggId); }, [&] {
            AnalyticsManager::LogPurchase(egg->eggId, "egg", price.Cost(), price.CurrencyId(), false);
            price.TellSpent(egg->eggId, "egg");
        }, onSuccess);
    });
}

// ---- upgrades ----

void PurchaseDialogService::ShowUpgradePanel(const std::string& upgradeId, const Then& onUpgraded) {
    if (Trim(upgradeId).empty()) return;
    auto* asset = GameManager::Content().GetProductForUpgrade(upgradeId);
    // Without a product, an empty entry stands in. It has no reward, so it is no upgrade,
    // `canUpgrade` is false, and the plain info dialog below is shown.
    const ProductEntry product = asset ? asset->ToProductEntry() : ProductEntry();
    const std::string name = UpgradeName(upgradeId);
    const int level = UpgradeManager::Level(upgradeId);
    const std::string description = product.GetUpgradeNextDescription(level);
    const UpgradeInfo next = product.GetNextUpgrade(level);
    if (!next.canUpgrade) {
        // An upgrade that can't go on has reached its cap; anything else gets the text without a
        // maximum.
        const char* body = product.IsUpgrade() ? "UI_UPGRADE_INFO_BODY_MAX" : "UI_UPGRADE_INFO_BODY";
        return ShowInfoDialog("UI_UPGRADE_INFO_TITLE", body, name, level, description);
    }

    const Price price{next.price, product.Currency()};
    DialogArgs dialog{.Title = Localize("UI_UPGRADE_INFO_TITLE"), .ContentBuilder = PictureContent(product.icon.get())};
    // The order of the values is fixed by the text: name, current level, next level, description,
    // price, effect. Level 3 gives "Lv 3" and "Lv 4".
    dialog.Message = LocalizeFormat("UI_UPGRADE_PURCHASE_BODY", name, Format("Lv {0}", level), Format("Lv {0}", next.nextLevel), description, price.GetFormattedPrice(),
                                   product.GetEffectPerLevel());
    // CanPay isn't used here, since its dialog would take the place of the upgrade's details. A
    // player without enough money sees them too, but gets no confirm action.
    if (price.CanAfford()) {
        dialog.ConfirmLabel = Localize(level > 0 ? "BTN_UPGRADE" : "BTN_BUY");
        dialog.OnCancel = [] {};
        // The price is copied, so the player pays what the dialog showed.
        dialog.OnConfirm = [self = Ref(this), upgradeId, price, onUpgraded] {
            // Without an UpgradeManager this returns false, which reports the goods as not given.
            self->Buy(price, [&] { return UpgradeManager::Instance && UpgradeManager::Instance->AddUpgrade(upgradeId); }, [&] {
                // The level is read again after the trade, so the log gets the new one and not the
                // `level` from when the panel opened.
                AnalyticsManager::LogUpgradePurchased(upgradeId, UpgradeManager::Level(upgradeId), price.Cost(), price.CurrencyId());
                price.TellSpent(upgradeId, "upgrade");
            }, onUpgraded);
        };
    } else {
        // With a price of 500 and 320 in hand, the text names the missing 180.
        const std::string missing = PriceFormatter::FormatWith(price.currency.get(), price.Cost() - price.GetPlayerCurrencyAmount());
        dialog.Message += "\n\n<color=#FF6666>" + LocalizeFormat("UI_NOT_ENOUGH_CURRENCY_BODY_DEFICIT", missing, CurrencyName(price)) + "</color>";
    }
    PlaySfx(buttonClickSound.get());
    ShowScreen(ScreenNames::Dialog, dialog);
}
