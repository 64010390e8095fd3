#include "game/economy/PriceFormatter.h"
#include "engine/base/text.h"
#include "game/core/IconTags.h"
#include "game/core/calls.h"
#include "game/economy/CurrencyTypeSO.h"

std::string PriceFormatter::FormatWith(std::string_view currencyId, int amount) {
    const char* tag = EqualsIgnoreCase(currencyId, "coin") ? IconTags::Coin : EqualsIgnoreCase(currencyId, "gem") ? IconTags::Gem : "";
    return tag + std::to_string(std::max(0, amount));
}

std::string PriceFormatter::FormatWith(const CurrencyTypeSO* currency, int amount) {
    if (!currency) return CoinWith(amount);
    const std::string& tag = currency->tmpIconTag;
    if (tag.empty()) return FormatWith(currency->id, amount);
    return (tag.find("<sprite") == tag.npos ? IconTags::Tag(tag) : tag) + " " + std::to_string(std::max(0, amount));
}

std::string PriceFormatter::Free() { return Localize("FREE"); }
