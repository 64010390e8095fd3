#include "game/economy/PriceFormatter.h"
#include "game/core/IconTags.h"
#include "game/core/calls.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/CurrencyTypeSO.h"

static bool SameId(std::string_view a, std::string_view b) { return !CurrencyManager::IgnoreCase()(a, b) && !CurrencyManager::IgnoreCase()(b, a); }

std::string PriceFormatter::FormatWith(std::string_view currencyId, int amount) {
    std::string number = std::to_string(std::max(0, amount));
    return (SameId(currencyId, "coin") ? IconTags::Coin : SameId(currencyId, "gem") ? IconTags::Gem : "") + number;
}

std::string PriceFormatter::FormatWith(const CurrencyTypeSO* currency, int amount) {
    if (!currency) return CoinWith(amount);
    const std::string& tag = currency->tmpIconTag;
    if (tag.empty()) return FormatWith(currency->id, amount);
    return (tag.find("<sprite") == tag.npos ? IconTags::Tag(tag) : tag) + " " + std::to_string(std::max(0, amount));
}

std::string PriceFormatter::Free() { return Localize("FREE"); }
