#include "game/menus/TipsListSO.h"
#include "engine/base/random.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/calls.h"

ASSET(TipsListSO)
void TipsListSO::Describe(Fields& f) { FIELDS(tipKeys); }

namespace {
// Goes through all tips in a random order, then again in another that doesn't begin with the last one.
struct TipOrder {
    std::vector<int> left;                                // from the last to the first
    int last = -1, count = 0;

    int Next(int tips) {
        if (tips != std::exchange(count, tips)) { left.clear(); last = -1; }
        if (left.empty()) Shuffle();
        last = left.back();
        left.pop_back();
        return last;
    }
    void Shuffle() {
        for (int i = 0; i < count; i++) left.push_back(i);
        for (int i = count - 1; i > 0; i--) std::swap(left[size_t(i)], left[size_t(Random::Range(0, i + 1))]);
        if (left.back() == last) std::swap(left.front(), left.back());
    }
};
}

std::string NextTip() {
    static TipOrder order;
    auto* tips = GameManager::Content().tipsList.get();
    if (!tips || tips->tipKeys.empty()) return "";
    const std::string& key = tips->tipKeys[size_t(order.Next(int(tips->tipKeys.size())))];
    return Localize(key, key);
}
