#include "game/economy/CurrencyCatalogSO.h"
#include "game/core/ContentList.h"
#include "game/core/calls.h"

ASSET(CurrencyCatalogSO)
void CurrencyCatalogSO::Describe(Fields& f) { FIELDS(items); }

CurrencyTypeSO* CurrencyCatalogSO::GetById(std::string_view id) const { return FindEntry(items, &CurrencyTypeSO::id, id); }
CurrencyTypeSO* CurrencyCatalogSO::GetByIndex(int index) const { return EntryAt(items, index); }
int CurrencyCatalogSO::GetIndex(std::string_view id) const { return IndexOfEntry(items, &CurrencyTypeSO::id, id); }
std::vector<CurrencyTypeSO*> CurrencyCatalogSO::Items() const { return PresentEntries(items); }

CurrencyTypeSO* CurrencyCatalogSO::GetDefault() const {
    if (auto* coin = GetById("coin")) return coin;
    auto present = Items();
    return present.empty() ? nullptr : present.front();
}

Sprite* CurrencyCatalogSO::GetIcon(std::string_view id) const {
    auto* currency = GetById(id);
    return currency ? currency->icon.get() : nullptr;
}

std::string CurrencyCatalogSO::GetDisplayName(std::string_view id) const {
    auto* currency = GetById(id);
    return currency ? LocalizeOr(currency->localizationKey, currency->id) : std::string(id);
}
