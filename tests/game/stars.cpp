// The stars of a level: their conditions, and the texts about them.
#include "engine/scene/world.h"
#include "game/core/LocalizationManager.h"
#include "game/level/LevelStarConfigSO.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
const char* const Conditions = R"(
stars-finish: CompleteLevelConditionSO {}
stars-unhurt: NoDamageConditionSO {}
stars-time: TimeLimitConditionSO { descriptionKey: STARS_NOT_TRANSLATED }
stars-coins: CoinPercentConditionSO {}
stars-some-coins: CoinPercentConditionSO { requiredPercent: 0.6 }
stars-gap: LevelStarConfigSO { conditions: [stars-finish none stars-unhurt] }
stars-new: LevelStarConfigSO {}
)";

template <class T> T& Load(const char* name) {
    if (!Assets::Find<LevelStarConfigSO>("stars-gap")) Assets::LoadText(Conditions, "stars-test.txt");
    return *Assets::Find<T>(name);
}
}

TEST("each star has its condition, and its limits count as kept") {
    struct { const char* condition; LevelRunStarContext level; bool holds; } cases[] = {
        {"stars-finish", {.completed = true, .livesLost = 3}, true},
        {"stars-unhurt", {.completed = true}, true},
        {"stars-unhurt", {.completed = true, .livesLost = 1}, false},
        {"stars-time", {.completed = true, .runTime = 45}, true},
        {"stars-time", {.completed = true, .runTime = 45.01f}, false},
        {"stars-coins", {.completed = true, .coinsCollected = 30, .totalCoinsAvailable = 40}, true},
        {"stars-coins", {.completed = true, .coinsCollected = 29, .totalCoinsAvailable = 40}, false},
        {"stars-coins", {.completed = true}, true}};
    for (auto& c : cases) {
        auto& condition = Load<StarConditionSO>(c.condition);
        CHECK_EQUAL(condition.Evaluate(c.level), c.holds);
        c.level.completed = false;
        CHECK(!condition.Evaluate(c.level));
    }
}

TEST("a level may leave out one of its star conditions") {
    const LevelRunStarContext unhurt{.completed = true}, hurt{.completed = true, .livesLost = 1};
    auto& config = Load<LevelStarConfigSO>("stars-gap");
    CHECK_EQUAL(config.MaxStars(), 2);
    CHECK_EQUAL(config.Evaluate(unhurt), 2);
    CHECK_EQUAL(config.Evaluate(hurt), 1);
    CHECK(config.GetCondition(2));
    CHECK(!config.GetCondition(1));
    CHECK(!config.GetCondition(-1));
    CHECK(!config.GetCondition(3));
    CHECK_EQUAL(config.DescribeResults(hurt), "★1 CompleteLevelConditionSO: ✓");
    CHECK_EQUAL(Load<LevelStarConfigSO>("stars-new").MaxStars(), 0);
}

TEST("conditions have a text for their goal and for the result") {
    auto& coins = Load<CoinPercentConditionSO>("stars-coins");
    auto& time = Load<TimeLimitConditionSO>("stars-time");
    const LevelRunStarContext level{.completed = true, .coinsCollected = 29, .totalCoinsAvailable = 40, .runTime = 75.9f};
    CHECK_EQUAL(coins.GetProgressDetail(level), "Collected 29/40 coins (72%). Need 75% (30 coins).");
    CHECK_EQUAL(Load<StarConditionSO>("stars-some-coins").GetProgressDetail({.coinsCollected = 14, .totalCoinsAvailable = 25}), "Collected 14/25 coins (56%). Need 60% (15 coins).");
    CHECK_EQUAL(coins.GetProgressDetail({}), "No coins spawned on this level — objective completed.");
    CHECK_EQUAL(time.GetProgressDetail(level), "Your time: 01:15");
    CHECK_EQUAL(time.GetProgressDetail({.runTime = 600}), "Your time: 10:00");
    CHECK_EQUAL(time.GetProgressDetail({.runTime = 45}), "Your time: 00:45");
    CHECK_EQUAL(time.GetProgressDetail({.runTime = 45.3f}), "Your time: 00:46");   // too late, so it must not look like the limit

    // A missing text gives the default or an empty one, also with a manager.
    auto* texts = (new GameObject("texts"))->AddComponent<LocalizationManager>();
    texts->database = Assets::Create<LocalizationDatabaseSO>("stars-texts");
    CHECK_EQUAL(time.GetDescription(), "Complete in under 00:45");
    CHECK_EQUAL(coins.GetTitle(), "");
    struct { float part; const char* text; } percents[] = {{0.75f, "Collect 75% of coins"}, {0.125f, "Collect 12% of coins"}, {0.375f, "Collect 38% of coins"}};
    for (auto& p : percents) {
        coins.requiredPercent = p.part;
        CHECK_EQUAL(coins.GetDescription(), p.text);
    }
    coins.requiredPercent = 0.75f;
    World::Clear();
}
