// What something costs, and its payment from the player's wallet. A missing wallet counts as empty.
#pragma once
#include "game/economy/CurrencyTypeSO.h"

struct Price {
    int price = 0;                                        // 0 or less: free
    Ref<CurrencyTypeSO> currency;                         // none: coins

    bool IsFree() const { return price <= 0; }
    int Cost() const { return std::max(0, price); }
    const std::string& CurrencyId() const;
    bool IsGems() const { return dynamic_cast<GemTypeSO*>(currency.get()); }
    Sprite* CurrencyIcon() const { return currency ? currency->icon.get() : nullptr; }
    std::string GetFormattedPrice() const;                // starts with the currency's picture

    int GetPlayerCurrencyAmount() const;
    bool CanAfford() const;
    bool TryPurchase() const;                             // only pays: unlocking is up to the caller
    void TellSpent(const std::string& itemId, const std::string& itemType) const;   // reports the payment to analytics; called by the seller
};
