// The modifiers that are active now. Code with a rule that modifiers can change asks here; without a manager, nothing is changed:
//     float gravity = 50 * GameplayModifierManager::Multiplier(GameplayModifierType::GravityMultiplier);
// They last through all levels of a run, until `Clear`.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/modifiers/GameplayModifierSO.h"

class GameplayModifierManager : public Component {
public:
    static inline Ref<GameplayModifierManager> Instance;
    static bool Active(GameplayModifierType type) { return Instance && Instance->Has(type); }
    static float Multiplier(GameplayModifierType type) { return Instance ? Instance->GetMultiplier(type) : 1; }
    static float CoinMultiplier() { return Multiplier(GameplayModifierType::CoinMultiplier) * Multiplier(GameplayModifierType::TripleCoins); }

    void Add(GameplayModifierSO* modifier);               // again: adds a stack, if it can stack
    void Remove(GameplayModifierSO* modifier);            // with all its stacks
    void Clear();
    using Modifiers = std::vector<Ref<GameplayModifierSO>>;
    void ApplyExploit(const Modifiers& ofCard);           // all that an exploit card lists
    void RemoveExploit(const Modifiers& ofCard);
    bool WouldChange(const Modifiers& ofCard) const;      // false when all of it is active, and can't be stacked
    void Choose(const Modifiers& ofCard);                 // replaces the earlier choice; modifiers that were active without it stay

    bool Has(GameplayModifierType type) const { return GetModifier(type); }
    GameplayModifierSO* GetModifier(GameplayModifierType type) const;   // the first active one of that type, or nullptr
    float GetMultiplier(GameplayModifierType type) const; // all of that type together; 1 without any
    float GetValue(GameplayModifierType type, float baseValue) const;   // baseValue, changed by all of that type
    std::vector<GameplayModifierSO*> ActiveModifiers() const;   // in the order in which they were first added

    int UniqueModifiersUsed() const { return int(_modifiers.size()); }
    int TotalImpact() const;

    // ---- temporary values of active modifiers ----
    void SetRuntimeValue(const GameplayModifierSO* modifier, float runtimeValue);
    float GetRuntimeValue(const GameplayModifierSO* modifier) const;   // of one that isn't active: as authored

    // ---- by type, from the database. A given value is written into the asset ----
    ModifierDatabaseSO* Database() const { return database.get(); }
    bool AddByType(GameplayModifierType type, std::optional<float> valueOverride = {});      // false when there is none
    void RemoveByType(GameplayModifierType type);
    bool ToggleByType(GameplayModifierType type, std::optional<float> valueOverride = {});   // returns whether it is active now

    Event<GameplayModifierSO*> OnModifierAdded, OnModifierRemoved;
    static inline Event<> OnCoinWorthChanging;            // raised before the change: coins that are still flying were won under the old rule

    void Awake() override;
    void Describe(Fields& f);
private:
    struct ActiveModifier {
        Ref<GameplayModifierSO> Data;
        int Stacks = 1;
        float RuntimeValue = 1;
    };
    const ActiveModifier* Find(const GameplayModifierSO* modifier) const;
    void RemoveAt(size_t index);

    Ref<ModifierDatabaseSO> database;
    std::vector<ActiveModifier> _modifiers;
    Modifiers _chosen;
};
