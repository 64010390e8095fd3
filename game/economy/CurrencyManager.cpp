#include "game/economy/CurrencyManager.h"
#include "game/core/EventBus.h"
#include "game/core/Note.h"
#include "game/core/PlayerEvents.h"
#include "game/core/Saturate.h"
#include "game/economy/CurrencyTypeSO.h"
#include "game/economy/StoredAmounts.h"
#include <algorithm>

CurrencyManager::CurrencyManager() : _currencies{{"coin", 0}, {"gem", 0}} { Note(Tags::Player, "[Currency] Initialized"); }

// ---- amounts ----

int CurrencyManager::GetCurrency(std::string_view id) const {
    auto found = _currencies.find(id);
    return found == _currencies.end() ? 0 : found->second;
}

bool CurrencyManager::HasAmount(std::string_view id, int amount) const { return amount <= 0 || GetCurrency(id) >= amount; }

std::vector<CurrencyEntry> CurrencyManager::GetAllCurrencyEntries() const {
    std::vector<CurrencyEntry> all;
    for (auto& [id, amount] : _currencies) all.push_back({id, amount});
    return all;
}

// ---- changes ----

void CurrencyManager::SetCurrency(std::string_view id, int value) {
    int previous = GetCurrency(id);
    value = std::max(value, 0);
    if (id.empty() || value == previous) return;
    Store(id, value, previous, 0);
    Note(Tags::Player, "[Currency] Set {0} {1} -> {2}", id, previous, value);
}

void CurrencyManager::AddCurrency(std::string_view id, int amount) {
    int previous = GetCurrency(id);
    int value = std::max(0, SaturatingAdd(previous, amount));
    if (id.empty() || value == previous) return;
    Store(id, value, previous, amount);
}

// A listener may change the wallet again before this returns.
void CurrencyManager::Store(std::string_view name, int value, int previous, int added) {
    auto found = _currencies.find(name);
    if (found == _currencies.end()) found = _currencies.emplace(name, 0).first;
    found->second = value;
    std::string id(name);
    OnCurrencyChanged(id, value);
    EventBus::Instance().Publish(PlayerEvents::PlayerCurrencyChangedEvent{
        .CurrencyId = id, .NewValue = value, .PreviousValue = previous, .Coins = Coins(), .Gems = Gems()});
    if (added <= 0) return;
    OnCurrencyCollected(id, added);
    EventBus::Instance().Publish(PlayerEvents::PlayerCurrencyCollectedEvent{.CurrencyId = id, .Amount = added, .NewTotal = value});
}

bool CurrencyManager::TrySpend(std::string_view id, int amount) {
    if (amount <= 0) return true;
    if (GetCurrency(id) < amount) return false;
    AddCurrency(id, -amount);
    return true;
}

void CurrencyManager::Reset() {
    Note(Tags::Player, "[Currency] Reset (old Coins={0}, Gems={1})", Coins(), Gems());
    _currencies = {{"coin", 0}, {"gem", 0}};
}

void CurrencyManager::Reset(int coins, int gems) {
    Note(Tags::Player, "[Currency] Reset to specific values (Coins={0}, Gems={1})", coins, gems);
    _currencies = {{"coin", std::max(coins, 0)}, {"gem", std::max(gems, 0)}};
}

void CurrencyManager::LoadFromEntries(const std::vector<CurrencyEntry>& entries) {
    for (auto& e : entries) if (!e.id.empty()) _currencies[e.id] = std::max(e.amount, 0);
    Note(Tags::Player, "[Currency] Loaded {0} currency types", _currencies.size());
}

// ---- by asset ----

int CurrencyManager::GetCurrency(const CurrencyTypeSO* type) const { return type ? GetCurrency(type->id) : 0; }
bool CurrencyManager::HasAmount(const CurrencyTypeSO* type, int amount) const { return type && HasAmount(type->id, amount); }
void CurrencyManager::SetCurrency(const CurrencyTypeSO* type, int value) { if (type) SetCurrency(type->id, value); }
void CurrencyManager::AddCurrency(const CurrencyTypeSO* type, int amount) { if (type) AddCurrency(type->id, amount); }
bool CurrencyManager::TrySpend(const CurrencyTypeSO* type, int amount) { return type && TrySpend(type->id, amount); }
