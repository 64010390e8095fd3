// The run: its states, lives, score and speed, falling out and coming back, and how a level ends.
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/scene/assets.h"
#include "engine/scene/world.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/DebugModifier.h"
#include "game/core/IPlayerController.h"
#include "game/core/IUIManager.h"
#include "game/core/PoolManager.h"
#include "game/core/RunResult.h"
#include "game/core/ServiceLocator.h"
#include "game/core/TimeManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pickups/CurrencyPickup.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ContinueScreenArgs.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/OutroSequence.h"
#include "game/run/RunSessionManager.h"
#include "game/run/SpeedController.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "tests/game/analytics.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
constexpr const char* RunContent = R"(
    run-test-flat { LevelSegment { startPoint: [0 0]  endPoint: [20 0] } }
    run-test-easy: run-test-flat {}
    run-test-gap { LevelSegment { startPoint: [0 0]  endPoint: [40 0]  gaps: [{ startX: 10  endX: 25 }] } }

    run-test-pool: SharedSegmentPoolSO { emptySegmentPrefab: run-test-flat  weightedPool: [{ item: run-test-flat }] }
    run-test-gaps: SegmentSequenceSO { items: [{ segmentPrefab: run-test-gap } { segmentPrefab: run-test-flat } { segmentPrefab: run-test-flat }] }
    run-test-ending: SegmentSequenceSO { items: [{ segmentPrefab: run-test-flat } { segmentPrefab: run-test-flat }] }
    run-test-level: LevelConfigSO { backgroundColor: #0000ff  sequences: LevelSequencesSO { sharedPool: run-test-pool  endingSequences: [run-test-ending]  easySequence: SegmentSequenceSO { items: [{ segmentPrefab: run-test-easy }] } } }
    run-test-a: run-test-flat {}  run-test-b: run-test-flat {}  run-test-c: run-test-flat {}  run-test-d: run-test-flat {}
    run-test-mixed: LevelConfigSO { sequences: LevelSequencesSO { sharedPool: SharedSegmentPoolSO {
        emptySegmentPrefab: run-test-flat  weightedPool: [{ item: run-test-a } { item: run-test-b } { item: run-test-c } { item: run-test-d }] } } }
    run-test-tuning: GameplayConfigSO {
        scoreToAdvance: 100  levelSpeedIncreasePercent: 0.1  playerPrefab: player
        levelGeneratorConfig: LevelGeneratorConfigSO { spawnYOffset: 0 }
        categoryChances: CategorySpawnChancesSO { }
    }
    run-test-info: LevelInfoSO { starConfig: LevelStarConfigSO { conditions: [CompleteLevelConditionSO {} NoDamageConditionSO {}] } }
    run-test-content: GameContentCatalogSO { levelList: LevelListSO { levels: [run-test-info run-test-info] } }
    RunTest {
        @run { GameplayManager { levelConfig: run-test-level } }
        @start { GameplayBootstrapper { gameplayConfig: run-test-tuning } }
        @camera: camera-manager { }
    }
    RunTestMixed: RunTest { @run { GameplayManager { levelConfig: run-test-mixed } } }
)";

// Shows nothing, but remembers what it was asked for.
struct Screens : Component, IUIManager {
    std::vector<std::string> known;
    std::map<std::string, ScreenArgs> shown;
    void Show(const std::string& id, const ScreenArgs& args) override { shown[id] = args; }
    void Hide(const std::string& id, const ScreenArgs&) override { shown.erase(id); }
    bool HasScreen(const std::string& id) const override { return std::ranges::find(known, id) != known.end(); }
    void Call(const std::string& id) { auto call = *shown.at(id).As<std::function<void()>>(); shown.erase(id); call(); }
};
COMPONENT(Screens)

GameplayManager& TheRun() { return *GameplayManager::Instance; }

bool Reaches(GameplayState state, double within) { return Happens([&] { return TheRun().State == state; }, within); }

// The scene with a fresh run, just before its countdown ends.
Screens* StartRun(std::vector<std::string> knownScreens = {}) {
    UseGameAssets();
    [[maybe_unused]] static const bool loaded = (Assets::LoadText(RunContent, "run-test.txt"), true);
    auto* managers = new GameObject("Managers");
    managers->surviveSceneLoads = true;
    managers->AddComponent<TimeManager>();
    managers->AddComponent<PoolManager>();
    auto* screens = managers->AddComponent<Screens>();
    screens->known = std::move(knownScreens);
    ServiceLocator::Register<IUIManager>(screens);
    World::LoadScene("RunTest");
    Frames(1);
    return screens;
}
void StartPlaying() {
    StartRun();
    CHECK(Reaches(GameplayState::Playing, 3));
}

struct Hearer : Component, IGameplayStateListener {
    std::string heard;
    bool fails = false;
    void OnGameplayStateChanged(GameplayState state) override {
        heard += EnumName(state) + " ";
        if (fails) throw std::runtime_error("listener fails on purpose");
    }
};
COMPONENT(Hearer)
}

TEST("a run counts down, plays, pauses and goes on with one pause request at a time") {
    LogCatcher log("on purpose");
    Screens* screens = StartRun({"CountDown"});
    CHECK(TheRun().State == GameplayState::PreGame);
    CHECK(TheRun().IsPreGamePhase());
    CHECK(TheRun().ShouldSimulateWorld());
    CHECK(!TheRun().AllowsPlayerInput());
    CHECK(TheRun().GetPlayer() != nullptr);

    auto* broken = TheRun().gameObject->AddComponent<Hearer>();
    auto* hearer = TheRun().gameObject->AddComponent<Hearer>();
    broken->fails = true;
    for (auto* listener : {broken, hearer, hearer}) IRun::Current()->RegisterStateListener(listener);

    screens->Call("CountDown");
    Wait(1);
    int score = TheRun().Score;
    float distance = TheRun().GameplayDistance();
    CHECK(score > 0);
    TheRun().PauseGame();
    TheRun().PauseGame();
    Wait(1);
    CHECK_EQUAL(TheRun().Score, score);
    CHECK_EQUAL(TimeManager::Instance->PauseRequestCount(), 1);
    TheRun().ResumeGame();
    CHECK_EQUAL(TimeManager::Instance->PauseRequestCount(), 0);
    CHECK_EQUAL(TheRun().GameplayDistance(), distance);

    TheRun().PauseGame();
    TheRun().SetLives(0);                                    // from one suspended state to the next, and on
    TheRun().GameOver();
    CHECK_EQUAL(TimeManager::Instance->PauseRequestCount(), 1);
    CHECK_EQUAL(hearer->heard, "Playing Paused Playing Paused Continue GameOver ");
}

TEST("behind everything is the level's colour") {
    auto* camera = (new GameObject("camera"))->AddComponent<Camera>();
    camera->gameObject->tag = "MainCamera";
    camera->gameObject->surviveSceneLoads = true;         // as the game's own
    StartRun();
    CHECK(camera->backgroundColor == Color(0, 0, 1, 1));
}

TEST("putting the game aside pauses a playing run only") {
    Screens* screens = StartRun({"CountDown"});
    World::ApplicationFocus(false);
    CHECK(TheRun().State == GameplayState::PreGame);
    screens->Call("CountDown");
    TimeManager::Instance->PauseGame();                      // paused by other code as well
    World::ApplicationPause(true);
    CHECK(TheRun().State == GameplayState::Playing);
    TimeManager::Instance->ResumeGame();
    World::ApplicationPause(true);
    World::ApplicationPause(false);
    CHECK(TheRun().State == GameplayState::Paused);

    int menus = 0;                                           // during the countdown back into play, the pause menu opens again
    auto opened = TheRun().Events.OnGamePaused.Listen([&] { menus++; });
    TheRun().CountDownToResume();
    CHECK(screens->shown.contains("CountDown"));
    for (int i = 0; i < 2; i++) World::ApplicationFocus(false);
    CHECK(!screens->shown.contains("CountDown") && menus == 1);
    TheRun().CountDownToResume();
    screens->Call("CountDown");
    CHECK(TheRun().State == GameplayState::Playing && menus == 1);
}

TEST("without lives the revive is offered once a level") {
    Screens* screens = StartRun({"CountDown", "Continue", "Summary"});
    CollapseConfigSO chase;
    TheRun().collapseChaser.Configure(&chase);
    screens->Call("CountDown");
    CHECK(TheRun().State == GameplayState::Playing);
    CHECK_EQUAL(TheRun().Lives, 3);

    for (int i = 0; i < 3; i++) TheRun().LoseLife("test");
    CHECK(TheRun().State == GameplayState::Continue);
    auto offer = *screens->shown.at("Continue").As<ContinueScreenArgs>();
    CHECK_EQUAL(offer.LivesLost, 5);                         // all of them: the offer shows what is left
    CHECK_EQUAL(offer.MaxLives, 5);

    offer.OnContinue();
    CHECK(!screens->shown.contains("Continue"));
    CHECK(TheRun().State == GameplayState::PreGame);
    screens->Call("CountDown");
    CHECK(TheRun().State == GameplayState::Playing);
    CHECK_EQUAL(TheRun().Lives, 1);
    CHECK(TheRun().GetPlayer()->IsInvincible());
    CHECK_EQUAL(TheRun().collapseChaser.NormalizedGap(), 1.f);   // however close the wall had come

    TheRun().LoseLife("test");
    CHECK(TheRun().State == GameplayState::GameOver);
    CHECK(screens->shown.contains("Summary"));
    CHECK(!RunSessionManager::Instance->RunActive);
    offer.OnContinue();                                      // an ad whose result comes late
    CHECK(TheRun().State == GameplayState::GameOver);
}

TEST("a run that is over stays so, though a countdown to play is still on its way") {
    for (bool isRevive : {false, true}) {
        Screens* screens = StartRun({"CountDown", "Continue", "Summary"});
        if (isRevive) {
            screens->Call("CountDown");
            TheRun().SetLives(0);
            screens->shown.at("Continue").As<ContinueScreenArgs>()->OnContinue();
        }
        TheRun().GameOver();
        screens->Call("CountDown");
        CHECK(TheRun().State == GameplayState::GameOver);
        World::Clear();
    }
    Screens* screens = StartRun({"CountDown", "Summary"});
    screens->Call("CountDown");
    TheRun().PauseGame();
    TheRun().CountDownToResume();
    TheRun().ExitToMenuWithSave();
    screens->Call("CountDown");
    CHECK(TheRun().State == GameplayState::Paused);
}

TEST("without screens a run waits for none of them") {
    StartPlaying();
    Ref<GameplayManager> first = &TheRun();
    std::string runId = RunSessionManager::Instance->RunId;
    TheRun().SetLives(0);
    CHECK(TheRun().State == GameplayState::GameOver);
    TheRun().RestartLevel();
    CHECK(Happens([&] { return !first; }, 1));
    CHECK_EQUAL(TheRun().Lives, 3);
    CHECK(RunSessionManager::Instance->RunId != runId);
    CHECK(Reaches(GameplayState::Playing, 3));
    CHECK_EQUAL(Time::timeScale, 1.f);
}

TEST("lives stay within their bounds, and the event of each change has its cause") {
    StartPlaying();
    std::string heard;
    auto token = TheRun().Events.OnLivesChangedDetailed.Listen([&](auto& args) { heard += std::to_string(args.Delta()) + args.Cause + " "; });
    TheRun().AddLives(-1);
    TheRun().AddLives(9);
    TheRun().AddLives(1);
    TheRun().LoseLife("saw");
    TheRun().KillPlayer("collapse_caught");                  // no offer
    CHECK_EQUAL(heard, "2restore -1saw -4collapse_caught ");
    CHECK(TheRun().State == GameplayState::GameOver);
    TheRun().LoseLife("late");
    CHECK(TheRun().State == GameplayState::GameOver);
}

TEST("a player caught by the wall can't be saved, and a pause doesn't resume the run") {
    StartPlaying();
    TheRun().collapseChaser.OnPlayerCaught.Raise();
    TheRun().PauseGame();
    CHECK(TheRun().State == GameplayState::Playing);
    TheRun().LoseLife("late");                               // would offer a revive
    CHECK(TheRun().State == GameplayState::Playing);
    CHECK_EQUAL(TheRun().Lives, 0);
    CHECK(Reaches(GameplayState::GameOver, 2));
}

TEST("a level's target grows with its speed, halves to the even number") {
    StartPlaying();
    struct { int score; float speed; int target; } cases[] = {{1000, 1.1f, 1100}, {5, 0.5f, 2}, {7, 0.5f, 4}, {0, 1, 2147483647}};
    GameplayConfigSO tuning;
    TheRun().config = &tuning;
    for (auto& c : cases) {
        tuning.scoreToAdvance = c.score;
        RunSessionManager::Instance->LevelSpeedMultiplier = c.speed;
        CHECK_EQUAL(TheRun().EffectiveScoreToAdvance(), c.target);
    }
}

TEST("every level takes equally long, however many were completed before it") {
    StartPlaying();
    TheRun().config = Assets::Find<GameplayConfigSO>("run-tuning");
    const GameplayConfigSO& tuning = *TheRun().config;
    for (float factor : {1.f, 1.2f, 1.3f, 1.45f, 1.7f, 3.f}) {
        RunSessionManager::Instance->LevelSpeedMultiplier = factor;
        constexpr float Step = 0.01f;
        float seconds = 0, distance = 0;
        for (; distance < float(TheRun().EffectiveScoreToAdvance()); seconds += Step)
            distance += std::min((tuning.baseMoveSpeed + tuning.speedIncreasePerSecond * seconds) * factor, tuning.maxMoveSpeed) * Step;
        CHECK_NEAR(seconds, 58.2, 0.2);
    }
}

TEST("score that is given counts for the run as well, and stops at the level's target") {
    StartPlaying();
    GameplayConfigSO tuning;
    tuning.scoreToAdvance = 1000;
    tuning.autoAdvanceOnScoreThreshold = false;
    TheRun().config = &tuning;
    const int before = TheRun().SessionScore();
    struct { int given, score; } cases[] = {{400, 400}, {-50, 400}, {700, 1000}, {1, 1000}};
    TheRun().Score = 0;
    for (auto& c : cases) {
        TheRun().AddScore(c.given);
        CHECK_EQUAL(TheRun().Score, c.score);
    }
    CHECK_EQUAL(TheRun().SessionScore(), before + 1000);
}

TEST("a level ends behind its last segment, and the next one goes on faster with the same run") {
    StartPlaying();
    TheRun().LoseLife("test");
    Ref<GameplayManager> first = &TheRun();
    std::string runId = RunSessionManager::Instance->RunId;
    CHECK(Reaches(GameplayState::EndingApproach, 20));
    CHECK_EQUAL(TheRun().Score, 100);
    CHECK(Reaches(GameplayState::Outro, 20));
    TheRun().SetLives(2);
    TheRun().LoseLife("late");                               // would freeze the finished level
    CHECK_EQUAL(TheRun().Lives, 2);
    CHECK(Happens([&] { return !first; }, 20));
    CHECK_EQUAL(TheRun().Lives, 2);
    CHECK_EQUAL(RunSessionManager::Instance->RunId, runId);
    CHECK_EQUAL(RunSessionManager::Instance->LevelsCompleted, 1);
    CHECK_NEAR(TheRun().GlobalMoveSpeed(), 8.8, 0.001);
    CHECK_EQUAL(TheRun().EffectiveScoreToAdvance(), 110);
}

TEST("what follows the full progress bar is easy, but a road that goes on behind it stays as it is") {
    struct { GameMode mode; bool endsAtTarget, isEased; } cases[] = {{GameMode::LevelRun, true, true}, {GameMode::LevelRun, false, false}, {GameMode::Endless, true, false}};
    for (auto& c : cases) {
        StartPlaying();
        TheRun().CurrentGameMode = c.mode;
        TheRun().config->autoAdvanceOnScoreThreshold = c.endsAtTarget;
        auto& generator = *TheRun().levelGenerator;
        auto isEasy = [&](auto& piece) { return piece.endX < TheRun().PlayerTargetX || generator.GetPrefabName(piece.instance.get()) == "run-test-easy"; };
        CHECK(!isEasy(generator.SpawnedSegments()[1]));
        CHECK(Happens([&] { return TheRun().Score >= 99; }, 20));   // of 100
        CHECK_EQUAL(std::ranges::all_of(generator.SpawnedSegments(), isEasy), c.isEased);
        TheRun().config->autoAdvanceOnScoreThreshold = true;
        World::Clear();
    }
}

TEST("the way to the gate can be paused as well, and the level doesn't end meanwhile") {
    StartPlaying();
    CHECK(Reaches(GameplayState::EndingApproach, 20));
    const float origin = ScrolledDistance() - TheRun().Result().distance;
    TheRun().PauseGame();
    CHECK(TheRun().State == GameplayState::Paused);
    TheRun().GetPlayer()->SceneObject()->SetPosition({1000, 0});   // as if it had just passed the gate
    Wait(1);
    CHECK(TheRun().State == GameplayState::Paused);
    TheRun().ResumeGame();
    CHECK(TheRun().State == GameplayState::EndingApproach);
    CHECK_EQUAL(ScrolledDistance() - TheRun().Result().distance, origin);
}

TEST("a treasure waits for the end of the outro, however long that takes") {
    StartPlaying();
    Ref<GameplayManager> level = &TheRun();
    auto* outro = (new GameObject("outro"))->AddComponent<OutroSequence>();
    outro->settings = Assets::Create<OutroSettingsSO>("long-way-out");
    outro->settings->duration = 7;
    TheRun().ending.OpenTreasure(nullptr, nullptr);
    CHECK_NEAR(SecondsUntil([&] { return !level; }, 20), 8, 0.2);
}

static PlayerManager* StartRunWithProfile(std::vector<std::string> knownScreens = {"LevelComplete", "Loading"}) {
    Screens* screens = StartRun(std::move(knownScreens));
    auto* player = screens->gameObject->AddComponent<PlayerManager>();
    auto* game = screens->gameObject->AddComponent<GameManager>();
    game->contentCatalog = Assets::Find<GameContentCatalogSO>("run-test-content");
    game->InitializeFromCatalog();
    return player;
}

TEST("at every moment, what a run has reported and what is saved for the next start are all its metres") {
    auto* player = StartRunWithProfile();
    CHECK(Reaches(GameplayState::Playing, 3));
    const float start = ScrolledDistance() - TheRun().Result().distance;
    float reported = 0;
    auto token = IRun::OnResult.Listen([&](const RunResult& r) { reported += r.distance; });
    auto check = [&](GameplayState state) {
        CHECK(Reaches(state, 30));
        World::ApplicationPause(true);
        CHECK_NEAR(reported + player->GetDataSnapshot().unpaidRun->distance, ScrolledDistance() - start, 0.01);
        CHECK_EQUAL(player->GetLevelStars(0), state == GameplayState::Outro || state == GameplayState::LevelComplete ? 2 : 0);
        TheRun().ResumeGame();
    };
    for (auto state : {GameplayState::Playing, GameplayState::EndingApproach}) check(state);
    TheRun().PauseGame();
    const float played = TheRun().RunTime;
    TheRun().RestartLevel();                              // the screen that would load the scene again does nothing here
    CHECK_NEAR(reported, ScrolledDistance() - start, 0.01);
    CHECK(played > 0);
    CHECK_EQUAL(RunSessionManager::Instance->SessionRunTime, played);
    CHECK_EQUAL(TheRun().SessionRunTime(), played);
    for (auto state : {GameplayState::Paused, GameplayState::Outro, GameplayState::LevelComplete}) check(state);
}

TEST("the stars that are saved when a level is won are those that it shows at its end") {
    auto* player = StartRunWithProfile();
    TimeLimitConditionSO time;
    CoinPercentConditionSO coins;
    auto& conditions = GameplayManager::GetStarConfigForLevel(0)->conditions;
    const auto usual = conditions;
    conditions.insert(conditions.end(), {&time, &coins});
    PoolManager::Instance->Get(Assets::Find<Template>("coin"), {})->GetComponent<CurrencyPickup>()->Collect(nullptr);   // the only one
    CHECK(Happens([&] { return TheRun().ending.IsWon(); }, 40));
    CHECK_EQUAL(player->GetLevelStars(0), 4);
    TheRun().RunTime += time.maxTimeSeconds;              // a fall on the way to the gate
    CurrencyPickup::OnCoinSpawned(50);                    // a crate that is left alone
    CHECK(Reaches(GameplayState::LevelComplete, 20));
    CHECK_EQUAL(RunSessionManager::Instance->LastLevelStarsEarned, 4);
    conditions = usual;
}

TEST("a run that is put aside before play begins isn't saved, and a lesson at its end gives no stars") {
    CHECK(!StartRunWithProfile({"CountDown"})->GetDataSnapshot().unpaidRun);
    World::ApplicationPause(true);
    CHECK(!PlayerManager::Instance->GetDataSnapshot().unpaidRun);
    World::Clear();

    auto* player = StartRunWithProfile();
    TheRun().rules = RunRules::OfTutorial();
    CHECK(Reaches(GameplayState::Playing, 3));
    TheRun().OnLevelComplete();
    CHECK(Reaches(GameplayState::Outro, 20));
    World::ApplicationPause(true);
    CHECK_EQUAL(player->GetLevelStars(0), 0);
}

TEST("a lost level can't be completed any more") {
    StartRun({"Summary"});
    CHECK(Reaches(GameplayState::Playing, 3));
    TheRun().OnLevelComplete();
    Wait(0.5);
    TheRun().KillPlayer("test");
    int completed = 0;
    auto token = TheRun().Events.OnLevelCompleted.Listen([&] { completed++; });
    for (int i = 0; i < 20; i++) { TheRun().scrollService->AddDistance(10); Wait(0.1); }
    CHECK(TheRun().State == GameplayState::GameOver);
    CHECK_EQUAL(completed, 0);
    CHECK(!TheRun().levelGenerator->IsScrollFrozen());
}

TEST("the event of a run's end has the values from before the clean-up") {
    struct { const char* how; void (*end)(); const char* told; } cases[] = {
        {"killed", [] { TheRun().KillPlayer("saw"); }, "GameOver saw over 0"},
        {"left", [] { TheRun().PauseGame(); TheRun().ExitToMenuWithSave(); }, "Quit quit over 0"},
        {"completed", [] { TheRun().OnLevelComplete(); Happens([] { return RunSessionManager::Instance->LevelsCompleted > 0; }, 30); }, "LevelComplete completed goes on 1"}};
    for (auto& c : cases) {
        StartRun({"Summary"});
        CHECK(Reaches(GameplayState::Playing, 3));
        Wait(1);
        TheRun().LoseLife("test");
        TheRun().AddLocalCoins(7);
        TheRun().AddLocalGems(2);
        std::string told;
        RunResult result;
        auto token = IRun::OnResult.Listen([&](const RunResult& r) {
            told += EnumName(r.end) + " " + r.reason + (r.runIsOver ? " over " : " goes on ") + std::to_string(r.levelsCompleted);
            result = r;
        });
        c.end();
        CHECK_EQUAL(told, c.told);
        CHECK_EQUAL(result.baseCoins, 7);
        CHECK_EQUAL(result.gems, 2);
        CHECK_EQUAL(result.level.livesLost, 1);
        CHECK_EQUAL(result.levelName, "run-test-level");
        CHECK(result.distance > 5);
        CHECK(result.score > 0);
        CHECK(result.level.runTime >= 1);
        CHECK(!result.runId.empty());
        CHECK_EQUAL(result.runTime, result.level.runTime);
        World::Clear();
    }
}

TEST("analytics get a run's start, its hits, its levels and its end") {
    WithAnalytics counted;
    StartPlaying();
    Ref<GameplayManager> first = &TheRun();
    TheRun().LoseLife("saw");
    TheRun().OnLevelComplete();
    CHECK(Happens([&] { return !first; }, 30));
    TheRun().KillPlayer("test");
    CHECK_EQUAL(counted.Names(), "run_start level_start life_lost level_complete level_start level_fail run_end ");
}

TEST("a developer's seed shapes every level from the next one on") {
    StartRun();
    auto road = [](std::optional<int> seed) {
        IRun::RandomSeed = seed;
        World::LoadScene("RunTestMixed");
        Frames(1);
        std::string names;
        while (names.size() < 12) {
            TheRun().levelGenerator->SkipAhead(20);
            names += TheRun().levelGenerator->SpawnedSegments().back().prefab->name.back();
        }
        return names;
    };
    const std::string first = road(7);
    CHECK_EQUAL(road(IRun::RandomSeed), first);
    CHECK(road(8) != first);
    IRun::RandomSeed.reset();
}

TEST("gems go with the run into its next level") {
    StartPlaying();
    Ref<GameplayManager> first = &TheRun();
    first->AddLocalGems(2);
    first->OnLevelComplete();
    CHECK(Happens([&] { return !first; }, 30));
    CHECK_EQUAL(TheRun().LocalGems(), 2);
    TheRun().AddLocalGems(1);
    CHECK_EQUAL(TheRun().Result().gems, 3);
}

TEST("a completed level gives its stars and waits; then the run goes on or ends, once, and no distance is reported twice") {
    for (bool leaves : {false, true}) {
        Screens* screens = StartRun({"LevelComplete", "Loading"});
        auto* player = screens->gameObject->AddComponent<PlayerManager>();
        auto* game = screens->gameObject->AddComponent<GameManager>();
        game->contentCatalog = Assets::Find<GameContentCatalogSO>("run-test-content");
        game->InitializeFromCatalog();
        player->SetSelectedLevel(1);
        CHECK(Reaches(GameplayState::Playing, 3));
        TheRun().LoseLife("test");
        TheRun().AddLocalCoins(7);
        std::vector<RunResult> told;
        auto token = IRun::OnResult.Listen([&](const RunResult& r) { told.push_back(r); });
        TheRun().CommitAndSaveRunProgress();              // no level is completed yet
        TheRun().OnLevelComplete();
        CHECK(Happens([&] { return screens->shown.contains("LevelComplete"); }, 30));
        Wait(1);
        CHECK(TheRun().State == GameplayState::LevelComplete && !screens->shown.contains("Loading"));
        CHECK_EQUAL(player->GetLevelStars(1), 1);
        CHECK_EQUAL(RunSessionManager::Instance->LastLevelStarsEarned, 1);
        CHECK_EQUAL(RunSessionManager::Instance->LastCompletedLevelIndex, 1);

        for (int taps = 0; taps < 3; taps++) {
            if (leaves) TheRun().CommitAndSaveRunProgress(); else TheRun().ContinueToNextLevel();
        }
        TheRun().ContinueToNextLevel();
        TheRun().CommitAndSaveRunProgress();
        CHECK(!told.front().runIsOver && told.front().distance > 5);
        CHECK_EQUAL(told.size(), leaves ? 2u : 1u);
        CHECK_EQUAL(RunSessionManager::Instance->RunActive, !leaves);
        CHECK_EQUAL(player->Currency().Coins(), leaves ? 7 : 0);
        CHECK_EQUAL(player->SelectedLevel(), leaves ? 1 : 0);   // from the last one to the first
        CHECK_NEAR(RunSessionManager::Instance->LevelSpeedMultiplier, leaves ? 1 : 1.1, 0.001);
        if (leaves) {
            const ModeStatsEntry& stats = *player->GetModeStats(GameMode::LevelRun);
            CHECK(told.back().runIsOver);
            CHECK_EQUAL(told.back().distance, 0);
            CHECK_EQUAL(told.back().levelsCompleted, 1);
            CHECK_EQUAL(stats.totalRuns, 1);
            CHECK_EQUAL(stats.totalWins, 1);
            CHECK_EQUAL(stats.totalCoinsEarned, 7);
            CHECK_EQUAL(stats.uniqueLevelsCompleted, 1);
        }
        World::Clear();
    }
}

TEST("a tutorial's rules: no wall, hits cost nothing, and the completed level ends the run") {
    Screens* screens = StartRun({"CountDown"});
    CollapseConfigSO chase;
    TheRun().collapseChaser.Configure(&chase);
    TheRun().rules = {.takesLives = false, .isChased = false, .advances = false, .reports = false};
    screens->Call("CountDown");
    CHECK(!TheRun().collapseChaser.IsStarted());
    TheRun().LoseLife("test");
    CHECK_EQUAL(TheRun().Lives, 3);
    CHECK(Happens([] { return TheRun().Score == 100; }, 20));
    Wait(1);
    CHECK(TheRun().State == GameplayState::Playing);

    RunResult result;
    auto token = IRun::OnResult.Listen([&](const RunResult& r) { result = r; });
    TheRun().OnLevelComplete();
    CHECK(Reaches(GameplayState::GameOver, 20));
    CHECK(result.end == RunEnd::LevelComplete);
    CHECK(result.runIsOver);
    CHECK(!result.reports);
    CHECK_EQUAL(result.levelsCompleted, 1);
    CHECK(!RunSessionManager::Instance->RunActive);
}

TEST("a lesson that is left early pays what was collected in it") {
    StartPlaying();
    TheRun().AddLocalCoins(7);
    int paid = 0;
    auto token = IRun::OnResult.Listen([&](const RunResult& run) { if (run.runIsOver) paid += run.coins; });
    TutorialLevelLauncher::ExitTutorialRun();
    CHECK_EQUAL(paid, 7);
    CHECK(!RunSessionManager::Instance->RunActive);
}

TEST("without dashes, the wall gets closer only by stumbles") {
    Screens* screens = StartRun({"CountDown"});
    auto* modifiers = (new GameObject)->AddComponent<GameplayModifierManager>();
    GameplayModifierSO noDash;
    noDash.type = GameplayModifierType::NoDash;
    CollapseConfigSO chase;
    chase.chaseSpeed = 12;                                // faster than the world
    chase.startDelay = 0;
    CollapseChaser& chaser = TheRun().collapseChaser;
    chaser.Configure(&chase);
    modifiers->Add(&noDash);
    screens->Call("CountDown");
    Wait(2);
    CHECK_NEAR(chaser.Gap(), chase.startingGap, 0.3);
    TheRun().LoseLife("test");
    Wait(1.5);
    const float afterHit = chaser.Gap();
    CHECK(afterHit < chase.startingGap - 3);
    Wait(1);
    CHECK_NEAR(chaser.Gap(), afterHit, 0.3);
    DebugModifier::Instance().CollapseChaseSpeedOverride = chase.chaseSpeed;   // a developer's choice holds all the same
    Wait(0.5);
    CHECK(chaser.Gap() < afterHit - 1);
    DebugModifier::Instance().ResetAll();
    modifiers->Clear();
    Wait(0.5);
    CHECK(chaser.Gap() < afterHit - 2);
}

TEST("a stumble slows the world only for a moment, also when a developer has switched the wall off") {
    Screens* screens = StartRun({"CountDown"});
    CollapseConfigSO chase;
    chase.startDelay = 0;
    TheRun().collapseChaser.Configure(&chase);
    screens->Call("CountDown");
    Wait(0.5);
    DebugModifier::Instance().CollapseEnabledOverride = false;
    const float speed = TheRun().GlobalMoveSpeed();
    TheRun().LoseLife("test");
    Wait(1.5);
    CHECK(TheRun().GlobalMoveSpeed() >= speed);
    DebugModifier::Instance().ResetAll();
}

TEST("a dash in the moment in which the wall sets off wins no more than any other") {
    Screens* screens = StartRun({"CountDown"});
    CollapseConfigSO chase;
    CollapseChaser& chaser = TheRun().collapseChaser;
    chaser.Configure(&chase);
    screens->Call("CountDown");
    Wait(chase.startDelay - 0.1);
    TheRun().SetSpeedMultiplier(DashSpeedKey, 2);
    Wait(0.2);
    CHECK(chaser.IsActive());
    CHECK_NEAR(chaser.Gap(), chase.startingGap, 2);
}

TEST("the wall comes no closer on phones with uneven frames") {
    for (const std::vector<double>& frames : {std::vector{1 / 60.}, {1 / 90., 1 / 45.}, {1 / 20., 1 / 60., 1 / 60.}}) {
        Screens* screens = StartRun({"CountDown"});
        CollapseConfigSO chase;
        chase.chaseSpeed = 0;
        chase.worldPace = 1;                              // as fast as the world
        chase.startDelay = 0;
        CollapseChaser& chaser = TheRun().collapseChaser;
        chaser.Configure(&chase);
        screens->Call("CountDown");
        for (double end = Time::realtime + 10; Time::realtime < end;) for (double length : frames) RunFrame(length);
        CHECK(chaser.IsActive());
        CHECK_NEAR(chaser.Gap(), chase.startingGap, 0.3);
        World::Clear();
    }
}

TEST("a player that falls out loses a life and comes back on safe ground") {
    for (int whileEnding = 0; whileEnding < 2; whileEnding++) {
        StartPlaying();
        GameplayManager& run = TheRun();
        run.levelGenerator->QueueStartupSequence(Assets::Find<SegmentSequenceSO>("run-test-gaps"));
        CHECK(Happens([&] { return run.fallOutDetector.IsInFallSequence(); }, 30));
        if (whileEnding) run.OnLevelComplete();
        CHECK_EQUAL(run.Lives, 2);
        int score = run.Score;
        Wait(0.5);
        CHECK_EQUAL(run.Score, score);
        CHECK(Happens([&] { return !run.fallOutDetector.IsInFallSequence(); }, 10));
        CHECK_NEAR(run.GetPlayer()->SceneObject()->Position().x, run.PlayerTargetX, 0.5);
        CHECK(run.GetPlayer()->SceneObject()->Position().y > 0);
        CHECK(run.GetPlayer()->IsInvincible());
        World::Clear();
    }
}

TEST("a revived player waits on safe ground, and the world with it") {
    Screens* screens = StartRun({"CountDown", "Continue"});
    screens->Call("CountDown");
    GameplayManager& run = TheRun();
    run.levelGenerator->QueueStartupSequence(Assets::Find<SegmentSequenceSO>("run-test-gaps"));
    run.SetLives(1);
    CHECK(Reaches(GameplayState::Continue, 30));             // it fell into the hole
    auto offer = *screens->shown.at("Continue").As<ContinueScreenArgs>();
    offer.OnContinue();
    float distance = run.scrollService->Distance();
    Wait(3);
    CHECK_EQUAL(run.scrollService->Distance(), distance);
    CHECK(run.GetPlayer()->SceneObject()->Position().y > 0);
    screens->Call("CountDown");
    Wait(0.5);
    CHECK(run.scrollService->Distance() > distance && !run.fallOutDetector.IsInFallSequence());
    CHECK(run.GetPlayer()->IsInvincible());
}

TEST("after ten minutes of running, the ground is still in place and its pieces still meet") {
    StartPlaying();
    TheRun().CurrentGameMode = GameMode::Endless;
    Wait(1);                                              // until the player has settled
    Vec3 before = TheRun().GetPlayer()->SceneObject()->Position();
    Wait(600);
    CHECK(TheRun().scrollService->Distance() > 10000);
    CHECK(Length(TheRun().GetPlayer()->SceneObject()->Position() - before) < 1e-3f);
    auto& segments = TheRun().levelGenerator->SpawnedSegments();
    for (size_t i = 1; i < segments.size(); i++)
        CHECK(Length(segments[i].segment->GetStartPosition() - segments[i - 1].segment->GetEndPosition()) < 1e-3f);
}

TEST("the world's speed is its base times every factor") {
    struct Scroll : IScrollService {
        float speed = -1;
        int calls = 0;
        void SetSpeed(float value) override { speed = value; calls++; }
    } scroll;
    SpeedController speed(8, &scroll);
    speed.SetMultiplier("CollapseHitSlow", 0.3f);
    speed.SetMultiplier("DashCameraFollow", 2);
    CHECK_NEAR(scroll.speed, 4.8, 0.0001);
    int calls = scroll.calls;
    speed.RemoveMultiplier("absent");
    CHECK_EQUAL(scroll.calls, calls);
    speed.SetMultiplier("", -1);
    CHECK_EQUAL(scroll.speed, 0.f);
    speed.RemoveMultiplier("Global");                     // the name of those without one
    CHECK_NEAR(scroll.speed, 4.8, 0.0001);
    speed.ClearMultipliers();

    GameplayConfigSO tuning;
    tuning.maxMoveSpeed = 12;
    speed.UpdateDynamicBase(10, &tuning, 1.21f);
    CHECK_NEAR(scroll.speed, 10.89, 0.0001);
    speed.UpdateDynamicBase(20, &tuning, 1.21f);
    CHECK_EQUAL(scroll.speed, 12.f);
}

TEST("of two lag clouds in a row, each slows the world until the player has left it") {
    StartPlaying();
    const float usual = TheRun().GlobalMoveSpeed();
    auto isSlow = [usual] { return TheRun().GlobalMoveSpeed() < 0.8f * usual; };
    GameObject* clouds[2];
    for (GameObject*& cloud : clouds) {
        cloud = Instantiate(Assets::Find<Template>("lag-cloud"), TheRun().GetPlayer()->SceneObject()->Position());
        Frames(2);
    }
    for (GameObject* cloud : clouds) {
        CHECK(isSlow());
        cloud->SetPosition({-100, 0});
        Wait(0.4);
    }
    CHECK(!isSlow());
}

TEST("a new run doesn't begin with the speed of the last one") {
    auto& session = RunSessionManager::Ensure();
    session.BeginRun();
    session.ApplyLevelSpeedIncrease(0.5f);
    session.EndRun();
    StartRun({"CountDown"});
    CHECK_EQUAL(TheRun().GlobalMoveSpeed(), TheRun().Tuning().baseMoveSpeed);
}

TEST("the run session counts only while a run is active") {
    auto* session = &RunSessionManager::Ensure();
    CHECK(session == &RunSessionManager::Ensure());
    session->AddScore(5);
    CHECK_EQUAL(session->SessionScore, 0);
    session->BeginRun();
    CHECK_EQUAL(session->RunId.size(), 16u);
    session->AddScore(5);
    session->AddScore(-3);
    session->AddBaseCoins(2);
    session->SetLives(-3);
    CHECK(session->HasPreservedLives());
    int ended = 0;
    auto token = session->OnRunEnded.Listen([&] { ended++; });
    session->EndRun();
    session->EndRun();
    session->AddBaseCoins(2);
    CHECK_EQUAL(ended, 1);
    CHECK_EQUAL(session->SessionScore, 5);
    CHECK_EQUAL(session->SessionBaseCoins, 2);
    CHECK(!session->HasPreservedLives());
    session->BeginRun();
    CHECK_EQUAL(session->SessionScore + session->SessionBaseCoins, 0);
}

TEST("a run's tuning is corrected when it is loaded") {
    struct { int lives, maxLives; float speed, maxSpeed; int wantLives, wantMaxLives; float wantSpeed, wantMaxSpeed; } cases[] = {
        {3, 5, 8, 0, 3, 5, 8, 0}, {4, 2, 0.5f, 0.7f, 4, 4, 1, 1}, {0, 0, 8, -3, 1, 1, 8, 0}};
    for (auto& c : cases) {
        GameplayConfigSO tuning;
        tuning.startingLives = c.lives; tuning.maxLives = c.maxLives; tuning.baseMoveSpeed = c.speed; tuning.maxMoveSpeed = c.maxSpeed;
        tuning.OnValidate();
        CHECK_EQUAL(tuning.startingLives, c.wantLives);
        CHECK_EQUAL(tuning.maxLives, c.wantMaxLives);
        CHECK_EQUAL(tuning.baseMoveSpeed, c.wantSpeed);
        CHECK_EQUAL(tuning.maxMoveSpeed, c.wantMaxSpeed);
    }
}
