// Picks a random entry of a list, with a probability in proportion to its weight. Returns nullptr when no weight is above 0.
#pragma once
#include "engine/base/random.h"
#include <vector>

template <class Entry, class Weight> const Entry* PickWeighted(const std::vector<Entry>& entries, Weight weightOf) {
    float total = 0;
    for (auto& entry : entries) total += std::max(0.f, weightOf(entry));
    float roll = Random::Range(0.f, total);
    const Entry* picked = nullptr;
    for (auto& entry : entries) {
        const float weight = weightOf(entry);
        if (weight <= 0) continue;
        picked = &entry;                                  // stays the last one if rounding leaves a remainder
        if ((roll -= weight) <= 0) break;
    }
    return picked;
}
