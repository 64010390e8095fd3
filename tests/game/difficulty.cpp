// The difficulty number, and the wall that chases the player.
#include "engine/base/time.h"
#include "engine/scene/world.h"
#include "game/level/GameDifficultyManager.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/CollapseChaser.h"
#include "tests/test.h"

TEST("difficulty follows the level, drops with lost lives, and recovers") {
    DifficultyProfileSO profile;
    DifficultySettingsSO settings;
    GameDifficultyManager difficulty;
    difficulty.settings = &settings;
    difficulty.ApplyProfile(&profile);
    auto update = [&](float progress, int times = 1) {
        for (int i = 0; i < times; i++) { Time::unscaledTime += 0.1; difficulty.UpdateDifficulty(0, progress); }
        return difficulty.CurrentDifficulty();
    };
    CHECK_NEAR(update(0.5f), 1.5, 1e-5);
    difficulty.OnLifeLost();
    difficulty.OnLifeLost();
    CHECK_NEAR(update(0.5f), 1.005, 1e-4);
    Time::timeScale = 0;
    CHECK_NEAR(update(0.9f, 200), 1.005, 1e-4);
    Time::timeScale = 1;
    CHECK_NEAR(update(0.5f, 100), 1.5, 1e-5);
    for (int i = 0; i < 9; i++) difficulty.OnLifeLost();
    CHECK_NEAR(update(0), 0, 1e-5);
    CHECK_NEAR(update(7), 3 - 0.99, 1e-4);
    CHECK_NEAR(difficulty.GetEndlessDifficultyProgress(1500), 0.5, 1e-6);
}

TEST("a player with few stars counts as experienced after enough runs") {
    struct Case { int stars, runs; bool runsCount; ExperienceTier tier; } cases[] = {
        {2, 4, true, ExperienceTier::Beginner}, {2, 5, true, ExperienceTier::Normal}, {2, 40, true, ExperienceTier::Veteran},
        {2, 40, false, ExperienceTier::Normal}, {3, 40, true, ExperienceTier::Normal}, {12, 0, true, ExperienceTier::Veteran}};
    DifficultySettingsSO settings;
    DifficultyProfileSO profile;
    GameDifficultyManager difficulty;
    difficulty.settings = &settings;
    CHECK(difficulty.EvaluatePlayerTier() == ExperienceTier::Normal);
    for (auto& c : cases) {
        PlayerManager* player = (new GameObject("profile"))->AddComponent<PlayerManager>();
        for (int level = 0; level < c.stars; level++) player->SetLevelStars(level, 1);
        player->GetOrCreateModeStats(GameMode::Endless).totalRuns = c.runs;
        settings.useRunsFallbackForVeteran = c.runsCount;
        difficulty.ApplyProfile(&profile);
        CHECK_EQUAL(EnumName(difficulty.CurrentTier()), EnumName(c.tier));
        auto info = difficulty.GetAdaptiveDebugInfo();
        CHECK_EQUAL(info.TotalStars, c.stars);
        CHECK_EQUAL(info.TotalRuns, c.runs);
        CHECK(info.NextTier.has_value() == (c.tier != ExperienceTier::Veteran));
        World::Clear();
    }
}

TEST("the wall starts late, gets closer while the world is slow, and catches a player who doesn't get away") {
    CollapseConfigSO config;
    CollapseChaser chaser;
    std::string heard;
    auto gap = chaser.OnGapChanged.Listen([&](float) { heard += "."; });
    auto warning = chaser.OnWarningChanged.Listen([&](bool on) { heard += on ? "W" : "w"; });
    auto critical = chaser.OnCriticalChanged.Listen([&](bool on) { heard += on ? "C" : "c"; });
    auto caught = chaser.OnPlayerCaught.Listen([&] { heard += "!"; });
    float scrolled = 100;
    auto run = [&](float seconds, float speed) {
        for (int i = 0; i < int(std::lround(seconds * 8)); i++) { scrolled += speed / 8; chaser.Tick(0.125f, scrolled); }
        return chaser.Gap();
    };
    CHECK_EQUAL(run(1, 8), 0.f);                          // nothing before it begins
    chaser.Configure(&config);
    chaser.Begin(scrolled);
    CHECK_EQUAL(chaser.Gap(), 15.f);
    run(3, 8);                                            // its first move takes in what was scrolled while it waited
    CHECK_NEAR(run(5, 8), 15, 1e-3);
    CHECK_NEAR(run(1, 2), 10, 1e-3);
    CHECK_EQUAL(heard, ".....");
    heard.clear();
    run(2, 2);
    CHECK_EQUAL(heard, "...W.....C..!");
    CHECK(!chaser.IsActive() && chaser.IsStarted());
}
