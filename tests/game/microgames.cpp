// The rules of the hacks, and how they stop a run and give it back.
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/core/EventBus.h"
#include "game/core/PoolManager.h"
#include "game/core/RunResult.h"
#include "game/core/TimeManager.h"
#include "game/microgames/MemoryGames.h"
#include "game/microgames/MicroGameManager.h"
#include "game/microgames/MicroGameScreen.h"
#include "game/microgames/TappingGames.h"
#include "game/microgames/TimingGames.h"
#include "tests/game/track.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
// What is done to a game: t a tap, ^ v > < swipes, 0 to 9 that many tenths of a second.
bool Won(IMicroGame& game, const std::string& moves) {
    for (char move : moves) {
        if (move == 't') game.OnTap();
        else if (move == '^') game.OnSwipe({0, 1});
        else if (move == 'v') game.OnSwipe({0, -1});
        else if (move == '>') game.OnSwipe({1, 0});
        else if (move == '<') game.OnSwipe({-1, 0});
        else for (int i = 0; i < (move - '0') * 10; i++) game.Tick(0.01f);
    }
    return game.IsFinished() && game.Success();
}

std::unique_ptr<IMicroGame> Made(const std::string& id, int seed) {
    for (auto& game : BuiltInMicroGame::All) {
        if (game.id != id) continue;
        auto made = game.make(nullptr, nullptr);
        made->StartGame(seed);
        return made;
    }
    return nullptr;
}
}

TEST("each hack is won by its own moves, and lost by doing nothing") {
    const struct { const char *id, *wins, *goesOn; } cases[] = {
        {"symbol_tap", "9t", "9"}, {"rapid_mash", "ttttttt", "ttt"}, {"path_connect", "9^<3v", "^^ttt9"}, {"quick_swipe", "^v><", "ttt8"},
        {"gesture_trace", "^v><", "ttt9"}, {"color_blink", "t99ttt", "ttt9ttt99tt"},
        {"hold_release", "t8t", "8t9"}};                  // near the top after 0.8 seconds
    for (auto& c : cases) {
        for (int seed = 0; seed < 20; seed++) {
            CHECK(Won(*Made(c.id, seed), c.wins));
            auto game = Made(c.id, seed);
            Won(*game, c.goesOn);
            CHECK(!game->IsFinished());
        }
    }
    for (auto& builtIn : BuiltInMicroGame::All) {
        auto game = Made(builtIn.id, 1);
        CHECK(!Won(*game, "9999"));
        CHECK(game->IsFinished());
        game->OnTap();
        game->OnSwipe({1, 0});
        CHECK(!game->Success());
    }
}

TEST("every number that a binary gate asks for can be reached") {
    int asked = 0;                                        // a bit for each number of taps
    for (int seed = 0; seed < 60; seed++) {
        auto begun = Made("binary_gate", seed);
        const int lamps = begun->GetPicture().steps, taps = lamps - begun->StepsDone();
        CHECK(lamps > 0);                                 // also when none is left to be lit
        asked |= 1 << taps;
        CHECK(Won(*Made("binary_gate", seed), std::string(size_t(taps), 't') + ">"));
        CHECK(Won(*Made("binary_gate", seed), "tv" + std::string(size_t(taps), 't') + ">"));
        if (taps == 0) continue;
        auto game = Made("binary_gate", seed);
        CHECK(!Won(*game, ">") && !game->IsFinished());   // a dash that was meant for the run
        CHECK(taps == 1 || (!Won(*game, "t>") && game->IsFinished()));
    }
    CHECK_EQUAL(asked, 15);
}

TEST("a sequence is shown, then hidden while it is asked for") {
    for (int seed = 0; seed < 20; seed++) {
        auto game = Made("sequence_memory", seed);
        std::string arrows = game->GetExtra(), wrong = arrows;
        wrong[1] = wrong[1] == '^' ? 'v' : '^';
        CHECK_EQUAL(arrows.size(), 2u);
        Won(*game, "vvvv7");
        CHECK(game->GetExtra() == game->GetInstruction() && game->GetExtra().find(arrows) == std::string::npos);
        CHECK(Won(*game, arrows));
        game->StartGame(seed);
        CHECK(!Won(*game, "7" + wrong) && game->IsFinished());
        game->StartGame(seed);
        CHECK(!Won(*game, arrows[0] == '^' ? "79v" : "79^") && game->IsFinished());
    }
}

TEST("who has seen all arrows may repeat them at once") {
    auto* slow = Assets::Create<SequenceMemoryConfigSO>("slow");
    slow->showPhaseTime = 0.8f;
    slow->totalTime = 6;
    for (int seed = 0; seed < 20; seed++) {
        SequenceMemory game;
        game.ApplyConfig(slow, nullptr);
        game.StartGame(seed);
        const std::string arrows = game.GetExtra(), first = arrows.substr(0, 1), second = arrows.substr(1), wrong = first == "^" ? "v" : "^";
        CHECK(!Won(game, "5" + first + "4" + first));     // nobody can have seen the second one yet
        CHECK_EQUAL(game.StepsDone(), 0);
        Won(game, "3" + wrong + first);                   // a wrong one isn't meant as an answer yet
        CHECK_EQUAL(game.StepsDone(), 1);
        CHECK(game.GetStep(1).sign != MicroGamePicture::Sign::None);   // it stays as long as for others
        Won(game, "5");
        CHECK(game.GetStep(1).sign == MicroGamePicture::Sign::None);
        CHECK(Won(game, second));

        game.StartGame(seed);
        CHECK(Won(game, "98" + wrong + "5" + arrows));    // in the moment in which he is asked
    }
}

TEST("a tap wins exactly while the marker is in the zone") {
    int won = 0;
    for (int seed = 0; seed < 200; seed++) {
        HackTimingGame game;
        game.StartGame(seed);
        for (int i = seed % 50; i > 0; i--) game.Tick(0.02f);
        float low, high;
        game.TryGetZone(low, high);
        bool inside = low <= game.GetProgress01() && game.GetProgress01() <= high;
        game.OnTap();
        CHECK(game.IsFinished() && game.Success() == inside);
        won += inside;
    }
    CHECK(won > 5 && won < 60);
}

TEST("a touch counts for what the player saw when he made it") {
    for (int seed = 0; seed < 200; seed++) {
        HackTimingGame game;
        game.StartGame(seed);
        Won(game, "1");
        float low, high, seen = game.GetProgress01();
        game.TryGetZone(low, high);
        Won(game, "3");                                   // the marker may turn back meanwhile
        game.OnTap(0.3f);
        CHECK(game.Success() == (low <= seen && seen <= high));
    }
    using Sign = MicroGamePicture::Sign;
    HoldReleaseCharge charge;
    charge.StartGame(1);
    CHECK(charge.GetPicture().finger == Sign::Hold);
    Won(charge, "1");
    charge.OnPress(true);
    CHECK(charge.GetPicture().finger == Sign::Hold && charge.GetStep(0).lit);
    Won(charge, "7");
    CHECK(charge.GetPicture().finger == Sign::LetGo);
    charge.OnSwipe({1, 0});                               // the thumb slid off
    CHECK(charge.Success());
    charge.StartGame(1);
    Won(charge, "1");
    charge.OnPress(true);
    Won(charge, "7");
    charge.OnTap(0.7f);
    CHECK(charge.Success());
    charge.StartGame(1);
    charge.OnPress(true);
    charge.OnHidden();                                    // the pause menu opens, and the finger is lifted there
    Won(charge, "7");
    CHECK(charge.GetPicture().finger == Sign::Hold && !charge.GetStep(0).lit);
}

namespace {
struct Hacks {
    Track track;
    MicroGameManager* games;
    std::string told;
    Hacks() {
        (new GameObject("time"))->AddComponent<TimeManager>();
        games = (new GameObject("hacks"))->AddComponent<MicroGameManager>();
    }
    ~Hacks() { if (TimeManager::Instance) TimeManager::Instance->ResetTimeScale(); }
    bool Launch(const std::string& id) {
        return games->Launch(id, [this](const IMicroGame& game) { told += std::string(game.Id()) + (game.Success() ? " won " : " lost "); });
    }
};
}

TEST("a hack stops the run, gets the gestures instead of it, and resumes it") {
    Hacks h;
    h.track.Ground(-10, 10);
    Frames(5);
    h.track.told.clear();
    CHECK(h.Launch("quick_swipe"));
    CHECK(Time::timeScale == 0 && !h.games->CanLaunch());
    auto& bus = EventBus::Instance();
    double now = Time::unscaledTime + IMicroGame::TimeToSee;
    bus.Publish(SwipeUpEvent{{{0, 1}, now - 0.01}});      // began before anybody could see the hack, so it is ignored
    CHECK(h.games->IsActive());
    bus.Publish(SwipeUpEvent{{{0, 1}, now}});
    bus.Publish(SwipeDownEvent{{{0, -1}, now}});
    bus.Publish(SwipeRightEvent{{{1, 0}, now}});
    bus.Publish(SwipeLeftEvent{{{-1, 0}, now}});
    CHECK(!h.games->IsActive());
    Wait(1);
    CHECK_EQUAL(h.told, "quick_swipe won ");
    CHECK(Time::timeScale == 1);
    CHECK_EQUAL(h.track.told, "");                        // the character didn't react to the gestures

    CHECK(h.Launch("quick_swipe"));
    h.track.run->State = GameplayState::Paused;
    Wait(5);
    now = Time::unscaledTime - 0.01;
    h.track.run->State = GameplayState::Playing;
    for (Vec2 way : {Vec2{0, 1}, {0, -1}, {1, 0}, {-1, 0}}) bus.Publish(SwipeUpEvent{{way, now}});   // began in the countdown after the pause
    CHECK(h.games->IsActive());
    IRun::OnResult(h.track.run->Result());                // the run ends: the hack closes without a result
    CHECK(h.games->CanLaunch() && Time::timeScale == 1);
    CHECK_EQUAL(h.told, "quick_swipe won ");
}

TEST("neither a terminal nor a vault asks anything of a player whom the wall has caught") {
    for (bool caught : {false, true}) {
        Hacks h;
        if (caught) h.track.run->lives.HandleCollapseCaught();
        Instantiate(Assets::Find<Template>("hack-vault"), {});
        Frames(5);
        CHECK_EQUAL(h.games->IsActive(), !caught);
    }
    for (bool caught : {false, true}) {
        Hacks h;
        Instantiate(Assets::Find<Template>("hack-terminal"), {5, 0});
        h.track.run->IsEdited = true;                     // while he places something, it waits until the last moment
        Frames(5);
        CHECK(!h.games->IsActive());
        if (caught) h.track.run->lives.HandleCollapseCaught();
        h.track.run->IsEdited = false;
        Frames(5);
        CHECK_EQUAL(h.games->IsActive(), !caught);
    }
}

TEST("a vault that is used again at another place knows nothing of the last one") {
    Hacks h;
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    auto place = [&](const char* name, float x) { return pool->Get(Assets::Find<Template>(name), {x, 0}, {}); };
    for (int i = 0; i < 2; i++) {
        GameObject* vault = place("hack-vault", 0);
        Frames(5);
        CHECK(h.games->IsActive());
        IRun::OnResult(h.track.run->Result());            // ends the hack
        pool->Return(vault);
    }
    Assets::LoadText("keyed-vault: hack-vault { MicroGameTrigger.requireKeyPress: yes }", "keyed.txt");
    GameObject* keyed = place("keyed-vault", 0);
    Frames(5);
    pool->Return(keyed);
    place("keyed-vault", 100);
    Input::FeedKey("E", true);
    Frames(2);
    Input::FeedKey("E", false);
    CHECK(!h.games->IsActive());
}

TEST("an unknown hack doesn't stop time, and the next may be launched in the callback of the last") {
    Hacks h;
    h.games->Register("unmade", [] { return nullptr; });
    LogCatcher log;
    CHECK(!h.Launch("unmade"));
    CHECK(!h.Launch("unknown"));
    CHECK(h.games->CanLaunch());
    CHECK_EQUAL(Time::timeScale, 1);
    CHECK(h.games->Launch("symbol_tap", [&](const IMicroGame&) { CHECK(h.Launch("symbol_tap")); }));
    CHECK(!h.Launch("symbol_tap"));
    Wait(1.75);
    CHECK(h.games->IsActive() && Time::timeScale == 0);
    Wait(2);
    CHECK_EQUAL(h.told, "symbol_tap lost ");
}

TEST("the screen of a hack works without any of its parts") {
    Track track;
    Assets::LoadText(R"(
        bare-hack { Canvas  MicroGameScreen { stages: [{ game: symbol_tap  stage: bare-stage }] } }
        bare-stage { MicroGameStage { lampTemplate: bare-lamp } }
        bare-lamp { }
    )", "bare.txt");
    for (bool won : {true, false}) {
        auto screen = Instantiate(Assets::Find<Template>("bare-hack"))->GetComponent<MicroGameScreen>();
        std::shared_ptr<IMicroGame> game = Made("symbol_tap", 1);
        screen->OnOpen(std::shared_ptr<const IMicroGame>(game));
        Frames(2);
        if (won) game->OnTap(); else game->Cancel();
        Wait(1);
        CHECK_EQUAL(game->Success(), won);
    }
}

TEST("a hack that comes right after another finds its screen as new") {
    Track track;
    Assets::LoadText("plain-hack { Canvas  MicroGameScreen { background: @glass  device: @glass }  @glass { CanvasGroup  Image.color: steel } }", "plain-hack.txt");
    auto screen = Instantiate(Assets::Find<Template>("plain-hack"))->GetComponent<MicroGameScreen>();
    auto glass = screen->gameObject->FindChild("glass")->GetComponent<Image>();
    const Color own = glass->color;
    auto* tuning = Assets::Create<ColorMatchBlinkConfigSO>("dark-blink");
    tuning->overrideProfile = Assets::Create<MicroGameUIProfile>("dark");
    auto dark = std::make_shared<ColorMatchBlink>();
    dark->ApplyConfig(tuning, nullptr);
    dark->StartGame(1);
    screen->OnOpen(std::shared_ptr<const IMicroGame>(dark));
    CHECK(glass->color == tuning->overrideProfile->panelBackground);
    CHECK(Won(*dark, "99ttt"));
    Wait(0.5);                                            // the device begins to burst open
    screen->OnOpen(std::shared_ptr<const IMicroGame>(Made("symbol_tap", 1)));
    Wait(0.5);
    CHECK(glass->color == own);
    CHECK_EQUAL(glass->GetComponent<CanvasGroup>()->alpha, 1.f);
}

TEST("hacks are chosen at random by their weights") {
    Hacks h;
    const std::vector<MicroGameChoice> none = {{"symbol_tap", 0}, {"unknown", 5}, {"", 5}}, two = {{"symbol_tap", 0}, {"rapid_mash", 1}, {"quick_swipe", 3}};
    CHECK_EQUAL(h.games->PickWeightedId(none), "");
    int mash = 0;
    for (int i = 0; i < 1000; i++) mash += h.games->PickWeightedId(two) == "rapid_mash";
    CHECK(mash > 180 && mash < 320);
}
