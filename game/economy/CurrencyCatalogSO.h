// All currencies of the game.
#pragma once
#include "game/economy/CurrencyTypeSO.h"

class CurrencyCatalogSO final : public Asset {
public:
    std::vector<Ref<CurrencyTypeSO>> items;

    CurrencyTypeSO* GetById(std::string_view id) const;   // nullptr when there is none
    CurrencyTypeSO* GetByIndex(int index) const;
    int GetIndex(std::string_view id) const;              // -1 when there is none
    std::vector<CurrencyTypeSO*> Items() const;           // all currencies without missing ones
    int Count() const { return int(items.size()); }       // missing ones included
    CurrencyTypeSO* GetDefault() const;                   // coins, or else the first currency
    Sprite* GetIcon(std::string_view id) const;
    std::string GetDisplayName(std::string_view id) const;   // the id itself when there is no text for it
    void Describe(Fields& f);
};
