#include "game/modifiers/ModifierSelectionConfigSO.h"
#include "engine/base/random.h"
#include "game/modifiers/GameplayModifierManager.h"
#include <algorithm>

ASSET(ModifierSelectionConfigSO)
void ModifierSelectionConfigSO::Describe(Fields& f) { FIELDS(database, pairCount, neutralCount, allowSkip, maxImpactDelta); }

template <class T> static void Shuffle(std::vector<T>& list) {
    for (int n = int(list.size()); n > 1; n--) std::swap(list[size_t(Random::Range(0, n))], list[size_t(n - 1)]);
}

std::vector<ModifierCard> ModifierSelectionConfigSO::GenerateCards(std::span<const GameplayModifierType> without) const {
    std::vector<GameplayModifierSO*> positives, negatives, neutrals;
    if (database) for (auto& modifier : database->modifiers) {
        if (!modifier || modifier->category == ModifierCategory::Cosmetic || GameplayModifierManager::Active(modifier->type)) continue;
        if (std::ranges::find(without, modifier->type) != without.end()) continue;
        auto& kind = modifier->sentiment == ModifierSentiment::Positive ? positives : modifier->sentiment == ModifierSentiment::Negative ? negatives : neutrals;
        kind.push_back(modifier.get());
    }
    for (auto* kind : {&positives, &negatives, &neutrals}) Shuffle(*kind);

    std::vector<ModifierCard> cards;
    for (GameplayModifierSO* positive : positives) {
        if (int(cards.size()) >= pairCount) break;
        auto distance = [&](const GameplayModifierSO* negative) { return std::abs(positive->impactStrength - negative->impactStrength); };
        auto closest = std::ranges::min_element(negatives, {}, distance);
        if (closest == negatives.end() || distance(*closest) > maxImpactDelta) continue;
        cards.push_back({positive, *closest});
        negatives.erase(closest);
    }
    for (int i = 0; i < std::min(neutralCount, int(neutrals.size())); i++) cards.push_back({neutrals[size_t(i)], nullptr});
    Shuffle(cards);
    return cards;
}
