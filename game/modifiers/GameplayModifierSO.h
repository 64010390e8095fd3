// One changed rule of a run: more coins, stronger gravity, no dash. What a type changes is up to the code that asks for it.
#pragma once
#include "engine/draw/sprite.h"
#include "game/core/SegmentSequenceSO.h"
#include "game/modifiers/ValueCalculationMode.h"

ENUM(GameplayModifierType, CoinMultiplier, ScoreMultiplier, EnemyLootMultiplier, DistanceMultiplier, ExtraLife, ShieldOnStart, DoubleDamage,
     NoDoubleJump, OneHitKill, NoDash, GravityMultiplier, JumpForceMultiplier, DashDurationMultiplier, SpeedMultiplier, EnemySpeedMultiplier,
     InfiniteDash, DrunkCamera, RandomScreenShake, DarkMode, MirrorMode, DoubleSegments, PetArmy, UltraMagnetic, JumpCoin, BigHead, GiantPet,
     InvincibleStart, TripleCoins, TripleJump)
ENUM(ModifierCategory, Gameplay, Cosmetic, Reward, Penalty)   // a cosmetic one is never on a card
ENUM(ModifierSentiment, Positive, Negative, Neutral)      // how the change is for the player

class GameplayModifierSO final : public Asset {
public:
    std::string id, nameKey, descriptionKey;
    Ref<Sprite> icon;
    GameplayModifierType type = GameplayModifierType::CoinMultiplier;
    ModifierCategory category = ModifierCategory::Gameplay;
    ModifierSentiment sentiment = ModifierSentiment::Neutral;
    int impactStrength = 3;                               // how much it changes a run: cards pair what is equally strong
    ValueCalculationMode valueMode = ValueCalculationMode::Flag;
    float value = 1;
    bool canStack = false;
    Ref<SegmentSequenceSO> road;                          // it has what the rule changes, as not every level does
    float debugMin = 0.1f, debugMax = 5;                  // the range of a developer's slider
    std::optional<float> debugDefault;                    // its start. Empty: `value`

    float Apply(float baseValue) const { return Apply(baseValue, value); }
    float Apply(float baseValue, float runtimeValue) const { return Calculate(valueMode, baseValue, runtimeValue); }
    void Describe(Fields& f);
};

class ModifierDatabaseSO final : public Asset {
public:
    std::vector<Ref<GameplayModifierSO>> modifiers;
    GameplayModifierSO* Get(GameplayModifierType type) const;   // the first modifier of that type, or nullptr
    GameplayModifierSO* Get(std::string_view id) const;
    std::vector<GameplayModifierSO*> ByCategory(ModifierCategory category) const;
    std::vector<GameplayModifierSO*> BySentiment(ModifierSentiment sentiment) const;
    std::vector<GameplayModifierSO*> ByValueMode(ValueCalculationMode mode) const;
    void Describe(Fields& f);
};
