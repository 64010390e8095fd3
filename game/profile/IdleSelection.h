// Which of several idle animations comes next.
#pragma once
#include "engine/base/describe.h"
#include "engine/base/random.h"
#include <string>
#include <vector>

ENUM(IdleSelectionMode, FirstOnly, Sequential, Random)

// `state` belongs to the caller and begins at -1. The list isn't empty.
inline const std::string& NextIdle(const std::vector<std::string>& idles, IdleSelectionMode mode, int& state) {
    int count = int(idles.size());
    switch (mode) {
        case IdleSelectionMode::FirstOnly: state = 0; break;
        case IdleSelectionMode::Sequential: state = (state + 1) % count; break;
        case IdleSelectionMode::Random: state = Random::Range(0, count); break;
    }
    return idles[size_t(state)];
}
