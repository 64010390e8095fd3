// Goals reached by statistics and by what happens in a run.
#include "game/achievements/AchievementManager.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "game/achievements/SecretAchievementTracker.h"
#include "game/core/LocalGamesService.h"
#include "game/core/RunResult.h"
#include "game/economy/CurrencyManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
struct Goals {
    PlayerManager* profile;
    AchievementManager* goals;
    std::string reached;
    EventToken heard;
    Goals() {
        if (!Assets::Find<AchievementDatabaseSO>("goals")) Assets::LoadText(R"(
            goals: AchievementDatabaseSO {
                levelRunAchievements: [{ id: five  threshold: 5  reward: CurrencyRewardConfigSO { currencyAsset: GemTypeSO { id: gem }  amount: 3 }  gpgAchievementId: g5 }]
                endlessAchievements: [{ id: far  stat: BestDistance  threshold: 200 } { threshold: 0 }]
                secretAchievements: [{ id: trace_detected } { id: glitch_master } { id: silent_runner } { id: packet_storm } { id: ghost_in_the_system } { id: system_panic }]
                metaAchievement: AchievementDefinitionSO { id: all }
            }
            goals-manager { AchievementManager { database: goals }  SecretAchievementTracker }
        )", "goals.txt");
        profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
        goals = Instantiate(Assets::Find<Template>("goals-manager"))->GetComponent<AchievementManager>();
        heard = goals->OnAchievementUnlocked.Listen([this](AchievementDefinitionSO* goal) { reached += goal->id + " "; });
    }
    std::string Reached() { return std::exchange(reached, ""); }
    const AchievementDefinitionSO* Get(const char* id) const { return goals->Database()->Get(id); }
};
}

TEST("achievements: a stat that reaches its goal counts once and pays the player, and the last one also earns the achievement for all") {
    Goals g;
    auto* games = (new GameObject("games"))->AddComponent<LocalGamesService>();
    games->SignIn(true);
    Frames(2);
    CHECK_EQUAL(g.goals->Database()->Count(), 10);
    CHECK_EQUAL(g.goals->Definitions().size(), 10u);
    CHECK_EQUAL(g.goals->GetProgress(g.Get("five")), 0);
    for (int run = 1; run <= 6; run++) {
        IRun::OnResult({.mode = GameMode::LevelRun});
        CHECK_NEAR(g.goals->GetProgress(g.Get("five")), std::min(1., run / 5.), 1e-6);
        CHECK_EQUAL(g.Reached(), run == 5 ? "five " : "");
    }
    CHECK_EQUAL(g.profile->Currency().Gems(), 3);
    CHECK(!g.Get("FIVE") && !g.Get(""));
    for (auto* secret : {"trace_detected", "glitch_master", "silent_runner", "packet_storm", "ghost_in_the_system", "system_panic", "Five"}) g.goals->TryUnlockById(secret);
    CHECK_EQUAL(g.goals->GetProgress(g.Get("all")), 0);
    g.Reached();
    IRun::OnResult({.mode = GameMode::Endless, .distance = 250});
    CHECK_EQUAL(g.Reached(), "far all ");

    Logger::CurrentLevel = Logger::LogLevel::Info;
    LogCatcher log;
    g.goals->SyncCompletedToGPG();
    Frames(2);
    CHECK(log.said.find("GPG unlocked OK: g5") != log.said.npos && log.said.find("GPG skip: empty gpgAchievementId for 'far'") != log.said.npos);
    Logger::CurrentLevel = Logger::LogLevel::Error;
}

TEST("achievements: a defeat's are paid at once, and announced one after the other when its sound is over") {
    Goals g;
    if (!Assets::Find<Template>("goal-notices")) Assets::LoadText(R"(
        goal-notices { Canvas  AchievementNotices  @card { fill  active: no  CanvasGroup  @icon { Image }  @nameText { Text }  @goalText { Text }  @rewardText { Text } } }
    )", "goal-notices.txt");
    const GameObject* card = Instantiate(Assets::Find<Template>("goal-notices"))->FindChild("card");
    for (int run = 0; run < 5; run++) IRun::OnResult({.end = RunEnd::GameOver, .mode = GameMode::LevelRun});
    g.goals->TryUnlockById("far");
    CHECK_EQUAL(g.Reached(), "five far ");
    CHECK_EQUAL(g.profile->Currency().Gems(), 3);
    auto announced = [&] { return card->ActiveSelf() ? card->FindChild("nameText")->GetComponent<Text>()->key : ""; };
    struct { double after; const char* name; } steps[] = {{0.4, ""}, {0.3, "ACHIEVEMENT_FIVE"}, {2.5, "ACHIEVEMENT_FAR"}, {4, ""}};
    for (auto& step : steps) {
        Wait(step.after);
        CHECK_EQUAL(announced(), step.name);
    }

    auto* run = (new GameObject("run"))->AddComponent<GameplayManager>();
    run->State = GameplayState::Playing;
    for (auto* goal : {"trace_detected", "packet_storm", "system_panic"}) g.goals->TryUnlockById(goal);
    double shown = 0;
    for (int i = 0; i < 100; i++, Wait(0.1)) shown += announced().empty() ? 0 : 0.1;
    CHECK(shown > 1 && shown < 5);                        // the top of the road is free most of the time
    run->State = GameplayState::GameOver;
    Wait(1);
    CHECK(!announced().empty());                          // then the others needn't wait
}

TEST("achievements: the secret ones come from what happens in a run") {
    Goals g;
    auto* run = (new GameObject("run"))->AddComponent<GameplayManager>();
    IRun::OnGameplayManagerCreated();
    GameplayEventBus& events = run->Events;
    auto end = [](bool completed) { IRun::OnResult({.runIsOver = false, .level = {.completed = completed}}); };
    auto kill = [&](int count, double every) { for (int i = 0; i < count; i++) { if (i) Wait(every); events.RaiseEnemyKilled(); } };
    struct { const char* reached; std::function<void()> happens; } cases[] = {
        {"", [&] { run->RunTime = 3.5f; events.RaiseLifeLost(); }},
        {"trace_detected ", [&] { run->RunTime = 2.5f; events.RaiseLifeLost(); }},
        {"", [&] { for (int i = 0; i < 4; i++) events.RaiseLifeLost(); end(false); }},
        {"glitch_master ", [&] { for (int i = 0; i < 5; i++) events.RaiseLifeLost(); end(false); }},
        {"", [&] { events.RaiseCurrencyCollected("coin", 99); end(true); }},
        {"packet_storm ", [&] { events.RaiseCurrencyCollected("coin", 60); events.RaiseCurrencyCollected("coin", 40); end(true); }},
        {"", [&] { end(false); Wait(61); }},                 // the player stands in the menu
        {"silent_runner ", [&] { events.RaiseCurrencyCollected("super_coin", 5); end(true); }},
        {"", [&] { kill(9, 0.5); }},
        {"", [&] { kill(10, 1.25); }},
        {"", [&] { events.RaiseCurrencyCollected("coin", 1); Wait(61); }},
        {"system_panic ", [&] { kill(10, 1); }},
        {"ghost_in_the_system ", [&] { Wait(61); }}};
    for (auto& c : cases) {
        events.RaiseGameStarted();
        c.happens();
        CHECK_EQUAL(g.Reached(), c.reached);
    }
}
