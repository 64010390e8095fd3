#include "game/economy/PricedAsset.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PriceFormatter.h"
#include "game/profile/PlayerManager.h"

void PricedAsset::Describe(Fields& f) { FIELDS(price, currency); }

static CurrencyManager* PlayersWallet() { return PlayerManager::Instance ? &PlayerManager::Instance->Currency() : nullptr; }

const std::string& PricedAsset::CurrencyId() const {
    static const std::string coin = "coin";
    return currency && !currency->id.empty() ? currency->id : coin;
}

std::string PricedAsset::GetFormattedPrice() const { return IsFree() ? PriceFormatter::Free() : PriceFormatter::FormatWith(currency.get(), price); }

int PricedAsset::GetPlayerCurrencyAmount() const {
    CurrencyManager* wallet = PlayersWallet();
    return wallet ? wallet->GetCurrency(CurrencyId()) : 0;
}

bool PricedAsset::CanAfford() const {
    CurrencyManager* wallet = PlayersWallet();
    return IsFree() || (wallet && wallet->HasAmount(CurrencyId(), price));
}

bool PricedAsset::TryPurchase() const {
    CurrencyManager* wallet = PlayersWallet();
    return IsFree() || (wallet && wallet->TrySpend(CurrencyId(), price));
}
