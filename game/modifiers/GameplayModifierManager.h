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
    static int CoinsFor(int amount) { return RoundHalfEven(CoinMultiplier() * float(amount)); }   // what a pickup of that amount gives now

    void Add(GameplayModifierSO* modifier);               // a modifier that is active already gets another stack, if it can stack
    void Remove(GameplayModifierSO* modifier);            // removes the modifier with all its stacks
    void Clear();
    using Modifiers = std::vector<Ref<GameplayModifierSO>>;
    void ApplyExploit(const Modifiers& ofCard);           // adds all modifiers of an exploit card
    void RemoveExploit(const Modifiers& ofCard);
    bool WouldChange(const Modifiers& ofCard) const;      // false if all that isn't bad for the player is active, and can't be stacked
    void Choose(const Modifiers& ofCard);                 // replaces the earlier choice; modifiers that were active without it stay

    bool Has(GameplayModifierType type) const { return GetModifier(type); }
    GameplayModifierSO* GetModifier(GameplayModifierType type) const;   // the first active one of that type, or nullptr
    float GetMultiplier(GameplayModifierType type) const; // combines all modifiers of that type. Without any, it is 1
    float GetValue(GameplayModifierType type, float baseValue) const;   // applies all modifiers of that type to baseValue
    std::vector<GameplayModifierSO*> ActiveModifiers() const;   // has the order in which they were first added

    int UniqueModifiersUsed() const { return int(_modifiers.size()); }
    int TotalImpact() const;

    // ---- temporary values of active modifiers ----
    void SetRuntimeValue(const GameplayModifierSO* modifier, float runtimeValue);
    float GetRuntimeValue(const GameplayModifierSO* modifier) const;   // for a modifier that isn't active, it is the authored value

    // ---- by type, from the database. A given value is written into the asset ----
    ModifierDatabaseSO* Database() const { return database.get(); }
    bool AddByType(GameplayModifierType type, std::optional<float> valueOverride = {});      // returns false if there is no modifier of that type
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
