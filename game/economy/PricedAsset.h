// What the player can buy with coins, gems or another currency: characters, skins.
#pragma once
#include "engine/draw/sprite.h"
#include "game/economy/CurrencyTypeSO.h"

class PricedAsset : public Asset {
public:
    int price = 0;                                        // 0 or less: free
    Ref<CurrencyTypeSO> currency;                         // none: coins

    bool IsFree() const { return price <= 0; }
    int Cost() const { return std::max(0, price); }
    const std::string& CurrencyId() const;
    bool IsGems() const { return dynamic_cast<GemTypeSO*>(currency.get()); }
    Sprite* CurrencyIcon() const { return currency ? currency->icon.get() : nullptr; }
    std::string GetFormattedPrice() const;                // with the currency's picture

    // ---- the player's wallet. Without one there is nothing in it ----
    int GetPlayerCurrencyAmount() const;
    bool CanAfford() const;
    bool TryPurchase() const;                             // only pays: unlocking is up to the caller

    void Describe(Fields& f);
};
