// The modifiers that are active now. Every rule that one can change asks here; without a manager the rule stands as it is:
//     float gravity = 50 * GameplayModifierManager::Multiplier(GameplayModifierType::GravityMultiplier);
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "game/modifiers/ValueCalculationMode.h"

// One changed rule of a run: more coins, stronger gravity, no dash.
ENUM(GameplayModifierType, CoinMultiplier, ScoreMultiplier, EnemyLootMultiplier, DistanceMultiplier, ExtraLife, ShieldOnStart, DoubleDamage,
     NoDoubleJump, OneHitKill, NoDash, GravityMultiplier, JumpForceMultiplier, DashDurationMultiplier, SpeedMultiplier, EnemySpeedMultiplier,
     InfiniteDash, DrunkCamera, RandomScreenShake, DarkMode, MirrorMode, DoubleSegments, PetArmy, UltraMagnetic, JumpCoin, BigHead, GiantPet,
     InvincibleStart, TripleCoins, TripleJump)

class GameplayModifierSO : public Asset {
public:
    std::string id;
    GameplayModifierType type = GameplayModifierType::CoinMultiplier;
    ValueCalculationMode valueMode = ValueCalculationMode::Flag;
    float value = 1;
    int impactStrength = 3;                               // how much it changes a run
    bool canStack = false;
    void Describe(Fields& f);
};

class ModifierDatabaseSO final : public Asset {
public:
    std::vector<Ref<GameplayModifierSO>> modifiers;
    GameplayModifierSO* Get(GameplayModifierType type) const;   // the first one; nullptr when there is none
    GameplayModifierSO* Get(std::string_view id) const;
    void Describe(Fields& f);
};

class GameplayModifierManager : public Component {
public:
    static inline Ref<GameplayModifierManager> Instance;
    static bool Active(GameplayModifierType type) { return Instance && Instance->Has(type); }
    static float Multiplier(GameplayModifierType type) { return Instance ? Instance->GetMultiplier(type) : 1; }
    static float CoinMultiplier() { return Multiplier(GameplayModifierType::CoinMultiplier) * Multiplier(GameplayModifierType::TripleCoins); }

    void Add(GameplayModifierSO* modifier);               // again: one more stack, if it can
    void Remove(GameplayModifierSO* modifier);            // with all its stacks
    void Clear();
    bool Has(GameplayModifierType type) const { return GetModifier(type); }
    GameplayModifierSO* GetModifier(GameplayModifierType type) const;   // the first active one of that type, or nullptr
    float GetMultiplier(GameplayModifierType type) const; // all of that type together; 1 without any

    int UniqueModifiersUsed() const { return int(_modifiers.size()); }
    int TotalImpact() const;

    Event<GameplayModifierSO*> OnModifierAdded, OnModifierRemoved;

    void Awake() override;
private:
    struct ActiveModifier {
        Ref<GameplayModifierSO> Data;
        int Stacks = 1;
        float RuntimeValue = 1;
    };
    void RemoveAt(size_t index);
    std::vector<ActiveModifier> _modifiers;
};
