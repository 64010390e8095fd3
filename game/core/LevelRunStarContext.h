// How a level was played, as the conditions of its stars see it.
#pragma once

struct LevelRunStarContext {
    bool completed = false;
    int coinsCollected = 0, totalCoinsAvailable = 0, livesLost = 0;
    float runTime = 0;
    int levelIndex = 0;
    float CoinShare() const { return totalCoinsAvailable > 0 ? float(coinsCollected) / float(totalCoinsAvailable) : 1; }
};
