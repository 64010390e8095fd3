// From scene to scene: the loader's timeline, the picture that covers the change, and the loading screen.
#include "engine/base/time.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/SceneLoader.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/LoadingScreenConfigSO.h"
#include "game/ui/UIManager.h"
#include "game/uifx/MatrixTransitionController.h"
#include "game/uifx/ScreenTransitionController.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
struct LoadingRoom {
    SceneLoader* loader;
    std::string said;
    std::vector<EventToken> heard;
    LoadingRoom() {
        UseGameAssets();
        [[maybe_unused]] static const bool once = (Assets::LoadText(R"(
            load-here { @here {} }  load-there { @there {} }
            load-settings: SceneLoaderConfigSO { minVisibleLoadingTime: 0.5 }
            load-manager { SceneLoader { config: load-settings } }
        )", "loading.txt"), true);
        loader = Instantiate(Assets::Find<Template>("load-manager"))->GetComponent<SceneLoader>();
        World::LoadScene("load-here");
        Frames(1);
        auto note = [this](Event<>& event, const char* word) { heard.push_back(event.Listen([this, word] { said += word; })); };
        note(loader->OnSceneLoadStarted, "start ");
        note(loader->OnSceneAboutToActivate, "turn ");
        note(loader->OnSceneLoadCompleted, "done ");
        note(loader->OnSceneLoadCancelled, "cancelled ");
        heard.push_back(loader->OnSceneLoadError.Listen([this](const std::string& scene) { said += "no " + scene + " "; }));
    }
};
}

TEST("a scene becomes active after the loading screen's minimum time, and each step raises its event") {
    LoadingRoom s;
    auto loaded = s.loader->LoadSceneAsync({.SceneName = "load-there"});
    auto refused = s.loader->LoadSceneAsync({.SceneName = "load-here"});
    CHECK_EQUAL(s.loader->LoadingSceneName, "load-there");
    Time::timeScale = 0;                                  // real time: a paused game loads as well
    Wait(0.4);
    CHECK(refused.Arrived() && *refused == LoadResult::Error);
    CHECK_EQUAL(s.said, "start ");
    CHECK_EQUAL(s.loader->CurrentProgress(), 1);
    CHECK(FindObject("here"));
    CHECK(!loaded.Arrived());
    Wait(0.2);
    Time::timeScale = 1;
    CHECK_EQUAL(s.said, "start turn done ");
    CHECK(loaded.Arrived());
    CHECK(*loaded == LoadResult::Success);
    CHECK(FindObject("there"));
    CHECK(!s.loader->IsLoading());
}

TEST("a load can be cancelled, forced and held back") {
    LoadingRoom s;
    Cancellation wish;
    auto loaded = s.loader->LoadSceneAsync({.SceneName = "load-there"}, {}, wish);
    Wait(0.2);
    wish.Cancel();
    Wait(1);
    CHECK(*loaded == LoadResult::Cancelled && FindObject("here"));
    CHECK_EQUAL(s.said, "start cancelled ");

    s.loader->LoadScene({.SceneName = "load-there"});     // the next one isn't cancelled as well
    s.loader->ForceActivateScene();
    Frames(3);
    CHECK(FindObject("there") && s.loader->IsLoading());

    Wait(1);
    s.loader->LoadScene({.SceneName = "load-here", .AllowEarlyActivation = false});
    Wait(2);
    CHECK(FindObject("there"));
    s.loader->GetCurrentAsyncOperation()->mayActivate = true;
    Frames(3);
    CHECK(FindObject("here") && !s.loader->IsLoading());

    s.said.clear();
    s.loader->LoadScene({.SceneName = "load-here"});
    World::LoadScene("load-there");                       // without the loader, which notices and ends its wait
    Frames(3);
    CHECK(FindObject("there") && !s.loader->IsLoading());
    CHECK_EQUAL(s.said, "start cancelled ");
}

TEST("an additive scene is added to the current one, and destroyed with it") {
    LoadingRoom s;
    s.loader->LoadScene({.SceneName = "load-there", .Additive = true, .SetActiveAfterLoad = false, .MinVisibleLoadingTime = 0});
    Frames(5);
    CHECK(FindObject("here") && FindObject("there"));
    CHECK_EQUAL(s.loader->CurrentSceneName(), "load-here");
    s.loader->LoadScene({.SceneName = "load-here", .MinVisibleLoadingTime = 0});
    Frames(5);
    CHECK(FindObject("here") && !FindObject("there"));
}

TEST("a scene that doesn't exist leaves the old one and the loader as they were") {
    LoadingRoom s;
    LogCatcher log;
    for (std::string name : {"", "load-nowhere"}) {
        auto loaded = s.loader->LoadSceneAsync({.SceneName = name});
        Frames(2);
        CHECK(*loaded == LoadResult::NotFound);
        CHECK(FindObject("here"));
        CHECK(!s.loader->IsLoading());
    }
    CHECK_EQUAL(s.said, "no  no load-nowhere ");
}

TEST("a picture of the old scene covers the change and disappears, also when the next change follows at once") {
    LoadingRoom s;
    auto* cover = Instantiate(Assets::Find<Template>("scene-transition-cover"))->GetComponent<MatrixTransitionController>().operator->();
    CHECK(!cover->IsActive());
    s.loader->LoadScene({.SceneName = "load-there", .MinVisibleLoadingTime = 0});
    CHECK(cover->IsActive());
    Wait(0.3);
    CHECK(FindObject("there") && cover->IsActive());
    s.loader->LoadScene({.SceneName = "load-here"});      // while the last one is still being revealed
    Wait(0.45);
    CHECK(FindObject("there") && cover->IsActive());
    Wait(0.8);
    CHECK(FindObject("here") && !cover->IsActive());
}

TEST("the styles of the scene transition: each covers the whole screen, blocks touches and disappears") {
    LoadingRoom s;
    auto* cover = Instantiate(Assets::Find<Template>("screen-transition"))->GetComponent<ScreenTransitionController>().operator->();
    GameObject* canvas = cover->gameObject->FindChild("overlayCanvas");
    auto* dark = canvas->FindChild("overlay")->GetComponent<CanvasGroup>().operator->();
    Frames(1);
    struct { TransitionStyle style; const char *layer, *value; } styles[] = {
        {TransitionStyle::Fade, nullptr, nullptr}, {TransitionStyle::NeonGlitch, "glitchOverlay", "_Intensity"},
        {TransitionStyle::RGBSplit, "rgbSplitOverlay", "_Intensity"}, {TransitionStyle::PixelDissolve, "pixelDissolveOverlay", "_Cutoff"}};
    for (auto& c : styles) {
        cover->style = c.style;
        GameObject* layer = c.layer ? canvas->FindChild(c.layer) : nullptr;
        auto covered = [&] { return layer ? layer->GetComponent<RawImage>()->block.GetFloat(c.value) : dark->alpha; };
        CHECK(!canvas->ActiveSelf());
        s.loader->LoadScene({.SceneName = "load-there", .MinVisibleLoadingTime = 1});
        CHECK(canvas->ActiveSelf());
        CHECK(covered() < 0.1f);
        CHECK((!layer || layer->ActiveSelf()));
        Wait(0.5);
        CHECK_EQUAL(covered(), 1);
        CHECK_EQUAL(dark->alpha, layer ? 0 : 1);
        Wait(1.2);
        CHECK(!canvas->ActiveSelf());
        CHECK_EQUAL(covered(), 0);
        CHECK((!layer || !layer->ActiveSelf()));

        s.loader->LoadScene({.SceneName = "load-here"});
        Wait(0.2);
        float before = covered();
        s.loader->CancelLoading();
        Frames(2);
        CHECK(before > 0.1f);
        CHECK(before < 0.9f);
        CHECK(covered() > 0.1f);
        Wait(0.3);
        CHECK(!canvas->ActiveSelf());
    }
}

TEST("the loading screen runs the load it is given, also when it is shown again meanwhile, and closes") {
    LoadingRoom s;
    auto* screens = Instantiate(Assets::Find<Template>("ui-manager"))->GetComponent<UIManager>().operator->();
    screens->Show("Loading", "load-there");
    screens->Show("Loading", "load-here");
    Wait(0.6);
    CHECK(FindObject("there") && screens->IsScreenActive("Loading"));
    Wait(0.6);
    CHECK(FindObject("here") && !screens->GetScreen<UIScreen>("Loading"));

    LogCatcher log;
    screens->Show("Loading", "load-nowhere");
    Wait(0.5);
    auto* screen = screens->GetScreen<LoadingScreen>("Loading");
    CHECK_EQUAL(screen->gameObject->FindChild("room/progressText")->GetComponent<Text>()->text, "ERROR");
    Wait(1);
    CHECK(!screens->GetScreen<UIScreen>("Loading") && FindObject("here"));
}

TEST("the loading screen counts in whole percent") {
    LoadingRoom s;
    auto* screen = Instantiate(Assets::Find<Template>("Loading"))->GetComponent<LoadingScreen>().operator->();
    auto text = screen->gameObject->FindChild("room/progressText")->GetComponent<Text>();
    for (auto [progress, shown] : {std::pair{0.125f, "12%"}, {0.375f, "38%"}, {0.625f, "62%"}, {1.004f, "100%"}, {-0.2f, "0%"}, {NAN, "0%"}}) {
        screen->SetProgress(progress);
        CHECK_EQUAL(text->text, shown);
    }
}

TEST("a background is shown between its dates") {
    struct Case { int startMonth, startDay, endMonth, endDay; const char* active; const char* idle; };
    for (const Case& c : {Case{12, 20, 1, 5, "12-20 12-31 01-05", "12-19 01-06 07-01"},   // over the new year
                          Case{3, 10, 3, 5, "", "03-04 03-07 03-11"},                     // ends before it begins
                          Case{2, 1, 2, 31, "02-01 02-28", "01-31 03-01"}}) {
        LoadingBackgroundVariant v{.startMonth = c.startMonth, .startDay = c.startDay, .endMonth = c.endMonth, .endDay = c.endDay};
        for (bool expected : {true, false}) {
            std::istringstream dates(expected ? c.active : c.idle);
            for (std::string date; dates >> date;) {
                std::tm day{.tm_mday = std::stoi(date.substr(3)), .tm_mon = std::stoi(date) - 1, .tm_year = 126};
                if (v.IsActiveAt(day) != expected) FAIL(date + (expected ? " is idle" : " is active"));
                v.scheduleType = ScheduleType::SpecificDates;
                v.specificYear = 2025;
                CHECK(!v.IsActiveAt(day));
                v.scheduleType = ScheduleType::DateRange;
            }
        }
    }
}

TEST("a background is fetched the day before its first one, also over the new year") {
    struct { double day; const char* soon; } days[] = {   // at noon
        {1767009600, ""}, {1767096000, "winter "}, {1767182400, "winter "}, {1769860800, "winter "}, {1769947200, ""}};   // 29, 30, 31 December; 31 January, 1 February
    const double now = Time::utc;
    LoadingScreenConfigSO config;
    config.variants = {{.name = "winter", .source = {}, .gameModes = {GameMode::Endless}, .levels = {}, .startMonth = 12, .startDay = 31}};
    for (auto& d : days) {
        Time::utc = d.day;
        std::string soon;
        for (auto* v : config.GetVariantsToPreload()) soon += v->name + " ";
        CHECK_EQUAL(soon, d.soon);
    }
    Time::utc = now;
}

TEST("the first of the most important backgrounds that fit the load is shown") {
    UseGameAssets();
    LoadingScreenConfigSO config;
    auto add = [&](const char* picture, int priority) -> LoadingBackgroundVariant& {
        return config.variants.emplace_back(LoadingBackgroundVariant{.source = LoadingBackgroundSource::FromResourcesPath(picture),
                                                                     .scheduleType = ScheduleType::AlwaysActive, .priority = priority});
    };
    config.defaultBackground = LoadingBackgroundSource::FromResourcesPath("plain");
    auto shown = [&](const LoadingScreenArgs* args) { auto* s = config.GetBackgroundSource(args); return s ? s->CacheKey() : "none"; };
    LoadingScreenArgs endless{.Mode = GameMode::Endless}, unknown, tutorial{.IsTutorial = true};
    CHECK_EQUAL(shown(&unknown), "res:plain");
    add("endless", 9).gameModes = {GameMode::Endless};
    add("lesson", 8).tutorialOnly = true;
    add("first", 5);
    add("second", 5);
    CHECK_EQUAL(shown(&endless), "res:endless");
    CHECK_EQUAL(shown(&tutorial), "res:lesson");
    CHECK_EQUAL(shown(&unknown), "res:first");
    CHECK_EQUAL(config.GetCurrentBackgroundKey(), "res:first");
    add("", 10);                                          // has the highest priority, but no picture
    CHECK_EQUAL(shown(&unknown), "none");
}

TEST("on some days of the year something else hangs over the city") {
    UseGameAssets();
    const LoadingScreenConfigSO* config = Assets::Find<LoadingScreenConfigSO>("loading-backgrounds");
    for (auto& v : config->variants) if (!v.ValidateDateRange() || !v.source.LoadResourcesSprite()) FAIL(v.name + " lacks its days or its picture");
    const double now = Time::utc;
    struct { double day; const char* shown; } days[] = {   // at noon
        {1798718400, "res:season-new-year"}, {1798804800, "res:season-new-year"}, {1798891200, "res:season-winter"}, {1799323200, "res:city-core"}};   // 31 December, 1, 2 and 7 January
    for (auto& d : days) {
        Time::utc = d.day;
        CHECK_EQUAL(config->GetCurrentBackgroundKey(), d.shown);
    }
    Time::utc = now;
}
