// A wallet: an amount for each currency, by case-insensitive id. The profile has one, and each run its own.
#pragma once
#include "engine/base/event.h"
#include "game/core/IgnoreCase.h"
#include <map>
#include <string>
#include <vector>

class CurrencyTypeSO;
struct CurrencyEntry;

class CurrencyManager : public Thing {
public:
    static inline Ref<CurrencyManager> OfPlayer;          // empty before there is a profile
    CurrencyManager();

    int Coins() const { return GetCurrency("coin"); }
    int Gems() const { return GetCurrency("gem"); }
    int GetCurrency(std::string_view id) const;           // 0 when there is none
    int GetCurrency(const CurrencyTypeSO* type) const;
    bool HasAmount(std::string_view id, int amount) const;
    bool HasAmount(const CurrencyTypeSO* type, int amount) const;

    // Amounts never go below 0 nor past the largest number. Each change is announced.
    void SetCurrency(std::string_view id, int value);
    void SetCurrency(const CurrencyTypeSO* type, int value);
    void AddCurrency(std::string_view id, int amount);
    void AddCurrency(const CurrencyTypeSO* type, int amount);
    bool TrySpend(std::string_view id, int amount);       // returns false, and changes nothing, if there isn't enough
    bool TrySpend(const CurrencyTypeSO* type, int amount);
    void AddCoins(int value) { AddCurrency("coin", value); }
    void AddGems(int value) { AddCurrency("gem", value); }
    void SetCoins(int value) { SetCurrency("coin", value); }
    void SetGems(int value) { SetCurrency("gem", value); }

    Event<const std::string&, int> OnCurrencyChanged;     // passes the id and the new amount
    Event<const std::string&, int> OnCurrencyCollected;   // passes the id and the amount that was added

    // ---- without announcing anything ----
    void Reset();
    void Reset(int coins, int gems);
    void LoadFromEntries(const std::vector<CurrencyEntry>& entries);   // currencies without an entry keep their amounts
    std::vector<CurrencyEntry> GetAllCurrencyEntries() const;

    using Amounts = std::map<std::string, int, IgnoreCase>;
    Amounts GetSnapshot() const { return _currencies; }

private:
    void Store(std::string_view id, int value, int previous, int added);

    Amounts _currencies;
};
