#include "tests/playtest/endless.h"
#include "engine/platform/app.h"
#include "game/GameContentCatalogSO.h"
#include "game/game.h"
#include "game/level/LevelInfoSO.h"
#include "tests/endless.h"
#include <algorithm>
#include <climits>
#include <cstdio>

namespace {
constexpr int Minutes = 10;
constexpr float Soon[] = {30, 60, 120};                   // seconds
constexpr int Early = 5;                                  // minutes in which players get to know the road

// Sums over all runs.
struct MinuteOfRoad {
    int pieces = 0, breathers = 0, fresh = 0;             // fresh: new to the run
    int again[std::size(Soon)] = {};                      // pieces that had come that short a while before
    float speed = 0, difficulty = 0;
};

void CountWorld(const LevelConfigSO& world, const std::vector<int>& seeds) {
    MinuteOfRoad minutes[Minutes];
    int late = 0, fewestLate = INT_MAX;                   // new pieces after the early minutes
    float longest = 0;                                    // the longest time without a breather
    for (int seed : seeds) {
        int lateInRun = 0;
        float breather = 0;
        for (auto& piece : EndlessRoad(world, seed, Minutes * 60)) {
            auto& minute = minutes[int(piece.time) / 60];
            minute.pieces++;
            minute.fresh += piece.IsNew();
            lateInRun += piece.IsNew() && piece.time >= Early * 60;
            for (size_t i = 0; i < std::size(Soon); i++) minute.again[i] += piece.since <= Soon[i];
            minute.speed += piece.speed;
            minute.difficulty += piece.difficulty;
            if (!piece.IsBreather()) continue;
            minute.breathers++;
            longest = std::max(longest, piece.time - std::exchange(breather, piece.time));
        }
        late += lateInRun;
        fewestLate = std::min(fewestLate, lateInRun);
    }

    const double runs = double(seeds.size());
    std::printf("\n%-14s speed  difficulty   pieces  breathers   new   again within 30 s  1 min  2 min\n", world.name.c_str());
    for (int i = 0; i < Minutes; i++) {
        const MinuteOfRoad& m = minutes[i];
        const double pieces = m.pieces;
        std::printf("  minute %2d    %5.1f %11.2f %8.1f %10.1f %5.1f %18.0f%% %5.0f%% %5.0f%%\n", i + 1, m.speed / pieces, m.difficulty / pieces,
                    pieces / runs, m.breathers / runs, m.fresh / runs, 100 * m.again[0] / pieces, 100 * m.again[1] / pieces, 100 * m.again[2] / pieces);
    }
    std::printf("  new after minute %d: %.1f, and %d in the run with the fewest. The longest time without a breather: %.0f s\n",
                Early, late / runs, fewestLate, longest);
}
}

bool MeasureEndless(const std::vector<int>& seeds) {
    SetUpGame(App::FindAssets());
    std::vector<const LevelConfigSO*> worlds;
    for (auto& level : Assets::Find<GameContentCatalogSO>("GameContentCatalog")->levelList->levels)
        if (auto* world = level->levelConfig->endless.get(); world && !std::ranges::count(worlds, world)) worlds.push_back(world);
    for (auto* world : worlds) CountWorld(*world, seeds);
    return !worlds.empty();
}
