// One changed rule of a run: more coins, stronger gravity, no dash.
#pragma once
#include "engine/scene/assets.h"

ENUM(GameplayModifierType, CoinMultiplier, ScoreMultiplier, EnemyLootMultiplier, DistanceMultiplier, ExtraLife, ShieldOnStart, DoubleDamage,
     NoDoubleJump, OneHitKill, NoDash, GravityMultiplier, JumpForceMultiplier, DashDurationMultiplier, SpeedMultiplier, EnemySpeedMultiplier,
     InfiniteDash, DrunkCamera, RandomScreenShake, DarkMode, MirrorMode, DoubleSegments, PetArmy, UltraMagnetic, JumpCoin, BigHead, GiantPet,
     InvincibleStart, TripleCoins, TripleJump)

// How a value joins what is there already. A flag only counts as being there.
ENUM(ValueCalculationMode, Flag, Add, Multiply, Override)

class GameplayModifierSO : public Asset {
public:
    std::string id;
    GameplayModifierType type = GameplayModifierType::CoinMultiplier;
    ValueCalculationMode valueMode = ValueCalculationMode::Flag;
    float value = 1;
    bool canStack = false;
    void Describe(Fields& f);
};
