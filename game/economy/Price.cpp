#include "game/economy/Price.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PriceFormatter.h"
#include "game/profile/PlayerManager.h"

static CurrencyManager* PlayersWallet() { return PlayerManager::Instance ? &PlayerManager::Instance->Currency() : nullptr; }

const std::string& Price::CurrencyId() const {
    static const std::string coin = "coin";
    return currency && !currency->id.empty() ? currency->id : coin;
}

std::string Price::GetFormattedPrice() const { return IsFree() ? PriceFormatter::Free() : PriceFormatter::FormatWith(currency.get(), price); }

int Price::GetPlayerCurrencyAmount() const {
    CurrencyManager* wallet = PlayersWallet();
    return wallet ? wallet->GetCurrency(CurrencyId()) : 0;
}

bool Price::CanAfford() const {
    CurrencyManager* wallet = PlayersWallet();
    return IsFree() || (wallet && wallet->HasAmount(CurrencyId(), price));
}

bool Price::TryPurchase() const {
    CurrencyManager* wallet = PlayersWallet();
    return IsFree() || (wallet && wallet->TrySpend(CurrencyId(), price));
}
