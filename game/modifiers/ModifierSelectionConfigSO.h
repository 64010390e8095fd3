// The cards that a run with changed rules begins with: something good and something bad that weigh the same, or something odd.
#pragma once
#include "game/modifiers/GameplayModifierSO.h"
#include <span>

struct ModifierCard {
    Ref<GameplayModifierSO> Positive;                     // a neutral modifier stands here as well, alone on its card
    Ref<GameplayModifierSO> Negative;
    bool IsPair() const { return Positive && Negative; }
    bool IsSingle() const { return Positive && !Negative; }
};

class ModifierSelectionConfigSO final : public Asset {
public:
    Ref<ModifierDatabaseSO> database;
    int pairCount = 2, neutralCount = 1;                  // the most cards of each kind
    bool allowSkip = true;
    int maxImpactDelta = 1;                               // how much the strengths of a pair may differ

    std::vector<ModifierCard> GenerateCards(std::span<const GameplayModifierType> without = {}) const;   // draws random rules, but none that is active already
    void Describe(Fields& f);
};
