#include "game/modifiers/GameplayModifierManager.h"
#include "game/core/SingleInstance.h"
#include "game/uifx/CurrencyFX.h"

void GameplayModifierSO::Describe(Fields& f) { FIELDS(id, type, valueMode, value, impactStrength, canStack); }
void ModifierDatabaseSO::Describe(Fields& f) { FIELDS(modifiers); }
ASSET(GameplayModifierSO)
ASSET(ModifierDatabaseSO)
COMPONENT(GameplayModifierManager)

GameplayModifierSO* ModifierDatabaseSO::Get(GameplayModifierType type) const {
    for (auto& m : modifiers) if (m && m->type == type) return m.get();
    return nullptr;
}
GameplayModifierSO* ModifierDatabaseSO::Get(std::string_view id) const {
    for (auto& m : modifiers) if (m && m->id == id) return m.get();
    return nullptr;
}

void GameplayModifierManager::Awake() { BecomeInstance(this); }

void GameplayModifierManager::Add(GameplayModifierSO* modifier) {
    if (!modifier) return;
    auto it = std::find_if(_modifiers.begin(), _modifiers.end(), [&](auto& m) { return m.Data == modifier; });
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
    CurrencyFX::SettleAll();                              // coins in the air were won under these rules
    while (!_modifiers.empty()) RemoveAt(_modifiers.size() - 1);
}

void GameplayModifierManager::RemoveAt(size_t index) {
    GameplayModifierSO* gone = _modifiers[index].Data.get();
    _modifiers.erase(_modifiers.begin() + long(index));
    OnModifierRemoved(gone);
}

GameplayModifierSO* GameplayModifierManager::GetModifier(GameplayModifierType type) const {
    for (const ActiveModifier& m : _modifiers) if (m.Data->type == type) return m.Data.get();
    return nullptr;
}

int GameplayModifierManager::TotalImpact() const {
    int total = 0;
    for (const ActiveModifier& m : _modifiers) total += m.Data->impactStrength * m.Stacks;
    return total;
}

float GameplayModifierManager::GetMultiplier(GameplayModifierType type) const {
    float result = 1;
    bool first = true;
    for (const ActiveModifier& m : _modifiers) {
        if (m.Data->type != type) continue;
        ValueCalculationMode mode = m.Data->valueMode;
        if (std::exchange(first, false) && mode == ValueCalculationMode::Add) result = 0;   // a sum starts from nothing
        for (int i = 0; i < m.Stacks; i++) result = Calculate(mode, result, m.RuntimeValue);
    }
    return result;
}
