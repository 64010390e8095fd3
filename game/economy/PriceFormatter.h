// Prices as texts: the currency's picture and a number.
#pragma once
#include <string>
#include <string_view>

class CurrencyTypeSO;

struct PriceFormatter {
    static std::string FormatWith(const CurrencyTypeSO* currency, int amount);   // without a currency: coins
    static std::string FormatWith(std::string_view currencyId, int amount);      // only "coin" and "gem" get a picture
    static std::string CoinWith(int amount) { return FormatWith("coin", amount); }
    static std::string GemWith(int amount) { return FormatWith("gem", amount); }
    static std::string Free();
};
