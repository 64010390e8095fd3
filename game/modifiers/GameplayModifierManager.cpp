#include "game/modifiers/GameplayModifierManager.h"
#include "game/core/SingleInstance.h"

COMPONENT(GameplayModifierManager)
void GameplayModifierManager::Describe(Fields& f) { FIELDS(database); }

void GameplayModifierManager::Awake() { BecomeInstance(this); }

// ---- adding and removing ----

static void TellOfCoins(const GameplayModifierSO* changing) {
    if (changing && (changing->type == GameplayModifierType::CoinMultiplier || changing->type == GameplayModifierType::TripleCoins))
        GameplayModifierManager::OnCoinWorthChanging();
}

void GameplayModifierManager::Add(GameplayModifierSO* modifier) {
    if (!modifier) return;
    TellOfCoins(modifier);
    auto it = std::ranges::find(_modifiers, modifier, &ActiveModifier::Data);
    if (it == _modifiers.end()) _modifiers.push_back({modifier, 1, modifier->value});
    else {
        if (modifier->canStack) it->Stacks++;
        it->RuntimeValue = modifier->value;
    }
    OnModifierAdded(modifier);
}

void GameplayModifierManager::Remove(GameplayModifierSO* modifier) {
    for (size_t i = 0; i < _modifiers.size(); i++) if (_modifiers[i].Data == modifier) return RemoveAt(i);
}

void GameplayModifierManager::Clear() {
    _chosen.clear();
    OnCoinWorthChanging();
    while (!_modifiers.empty()) RemoveAt(_modifiers.size() - 1);
}

void GameplayModifierManager::RemoveAt(size_t index) {
    GameplayModifierSO* gone = _modifiers[index].Data.get();
    TellOfCoins(gone);
    _modifiers.erase(_modifiers.begin() + long(index));
    OnModifierRemoved(gone);
}

// Modifiers that were chosen before now belong to the card, so that a new choice doesn't remove them.
void GameplayModifierManager::ApplyExploit(const Modifiers& ofCard) {
    for (auto& modifier : ofCard) {
        std::erase(_chosen, modifier);
        Add(modifier.get());
    }
}
void GameplayModifierManager::RemoveExploit(const Modifiers& ofCard) { for (auto& modifier : ofCard) Remove(modifier.get()); }

bool GameplayModifierManager::WouldChange(const Modifiers& ofCard) const {
    return std::ranges::any_of(ofCard, [&](auto& m) {
        if (!m || m->sentiment == ModifierSentiment::Negative) return false;   // nobody spends a card for its drawback alone
        if (std::ranges::count(_chosen, m)) return true;  // the next choice would take it away
        return m->valueMode == ValueCalculationMode::Flag ? !Has(m->type) : m->canStack || !Find(m.get());
    });
}

void GameplayModifierManager::Choose(const Modifiers& ofCard) {
    RemoveExploit(std::exchange(_chosen, {}));
    for (auto& modifier : ofCard) if (modifier && !Find(modifier.get())) _chosen.push_back(modifier);
    for (auto& modifier : _chosen) Add(modifier.get());
}

// ---- questions ----

GameplayModifierSO* GameplayModifierManager::GetModifier(GameplayModifierType type) const {
    for (const ActiveModifier& m : _modifiers) if (m.Data->type == type) return m.Data.get();
    return nullptr;
}

std::vector<GameplayModifierSO*> GameplayModifierManager::ActiveModifiers() const {
    std::vector<GameplayModifierSO*> all;
    for (const ActiveModifier& m : _modifiers) all.push_back(m.Data.get());
    return all;
}

int GameplayModifierManager::TotalImpact() const {
    int total = 0;
    for (const ActiveModifier& m : _modifiers) total += m.Data->impactStrength * m.Stacks;
    return total;
}

float GameplayModifierManager::GetMultiplier(GameplayModifierType type) const {
    const GameplayModifierSO* first = GetModifier(type);
    return GetValue(type, first && first->valueMode == ValueCalculationMode::Add ? 0 : 1);   // sums start from 0
}

float GameplayModifierManager::GetValue(GameplayModifierType type, float value) const {
    for (const ActiveModifier& m : _modifiers) {
        if (m.Data->type != type) continue;
        for (int i = 0; i < m.Stacks; i++) value = m.Data->Apply(value, m.RuntimeValue);
    }
    return value;
}

// ---- temporary values ----

const GameplayModifierManager::ActiveModifier* GameplayModifierManager::Find(const GameplayModifierSO* modifier) const {
    for (const ActiveModifier& m : _modifiers) if (m.Data == modifier) return &m;
    return nullptr;
}

void GameplayModifierManager::SetRuntimeValue(const GameplayModifierSO* modifier, float runtimeValue) {
    for (ActiveModifier& m : _modifiers) if (m.Data == modifier) m.RuntimeValue = runtimeValue;
}

float GameplayModifierManager::GetRuntimeValue(const GameplayModifierSO* modifier) const {
    auto* active = Find(modifier);
    return active ? active->RuntimeValue : modifier ? modifier->value : 1;
}

// ---- by type ----

bool GameplayModifierManager::AddByType(GameplayModifierType type, std::optional<float> valueOverride) {
    GameplayModifierSO* modifier = database ? database->Get(type) : nullptr;
    if (!modifier) return false;
    if (valueOverride) modifier->value = *valueOverride;
    Add(modifier);
    return true;
}

void GameplayModifierManager::RemoveByType(GameplayModifierType type) {
    for (size_t i = _modifiers.size(); i-- > 0;) if (i < _modifiers.size() && _modifiers[i].Data->type == type) RemoveAt(i);
}

bool GameplayModifierManager::ToggleByType(GameplayModifierType type, std::optional<float> valueOverride) {
    if (!Has(type)) return AddByType(type, valueOverride);
    RemoveByType(type);
    return false;
}
