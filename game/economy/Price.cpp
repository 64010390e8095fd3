#include "game/economy/Price.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PriceFormatter.h"

const std::string& Price::CurrencyId() const {
    static const std::string coin = "coin";
    return currency && !currency->id.empty() ? currency->id : coin;
}

std::string Price::GetFormattedPrice() const { return IsFree() ? PriceFormatter::Free() : PriceFormatter::FormatWith(currency.get(), price); }

int Price::GetPlayerCurrencyAmount() const {
    auto* wallet = CurrencyManager::OfPlayer.get();
    return wallet ? wallet->GetCurrency(CurrencyId()) : 0;
}

bool Price::CanAfford() const {
    auto* wallet = CurrencyManager::OfPlayer.get();
    return IsFree() || (wallet && wallet->HasAmount(CurrencyId(), price));
}

bool Price::TryPurchase() const {
    auto* wallet = CurrencyManager::OfPlayer.get();
    return IsFree() || (wallet && wallet->TrySpend(CurrencyId(), price));
}

void Price::TellSpent(const std::string& itemId, const std::string& itemType) const {
    if (!IsFree()) AnalyticsManager::LogCurrencySpent(CurrencyId(), price, itemId, itemType);
}
