// The HUD's modules and the screens that stop a run.
#include "engine/frame.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/ads/AdLoadingOverlay.h"
#include "game/core/RunResult.h"
#include "game/hud/ContinueRewardsPanel.h"
#include "game/hud/ContinueScreen.h"
#include "game/hud/CountDownScreen.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDCollapseModule.h"
#include "game/hud/HUDDistanceModule.h"
#include "game/hud/HUDHeartsModule.h"
#include "game/hud/HUDPetModule.h"
#include "game/hud/HUDPowerupsModule.h"
#include "game/hud/HUDProgressModule.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pet/PetController.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/powerups/PowerUpBaseSO.h"
#include "game/run/RunSessionManager.h"
#include "tests/game/ads.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
// One of the game's own templates on a canvas, as it is played.
struct OnScreen {
    GameObject* object;
    explicit OnScreen(const char* name) {
        UseGameAssets();
        auto* canvas = new GameObject("Canvas");
        canvas->AddComponent<Canvas>();
        object = Instantiate(Assets::Find<Template>(name), canvas);
    }
    OnScreen(const std::string& name, const std::string& content) : OnScreen((UseGameAssets(), Assets::LoadText(name + content, name + ".txt"), name.c_str())) {}
    ~OnScreen() { World::Clear(); }
    GameObject* Find(const char* part) const { return Below(object, part); }
    static GameObject* Below(GameObject* top, const std::string& part) {
        for (GameObject* child : top->Children()) {
            if (child->name == part) return child;
            if (GameObject* found = Below(child, part)) return found;
        }
        return nullptr;
    }
    template <class T> T& Get(const char* part) const { return *Find(part)->GetComponent<T>(); }
    template <class T> T& Get() const { return *object->GetComponentInChildren<T>(true); }
    const std::string& Says(const char* part) const { return Get<Text>(part).Shown(); }
};

GameplayManager& MakeRun() { return *(new GameObject("run"))->AddComponent<GameplayManager>(); }
}

TEST("however many rules are changed, their icons leave room for the gems") {
    OnScreen hud("HUD");
    auto* rules = hud.Find("modifierIconsContainer");
    for (int i = 0; i < 12; i++) Instantiate(Assets::Find<Template>("hud-rule"), rules);
    Frames(2);
    const float gems = RectTransform::Of(hud.Find("gems"))->WorldPoint({0, 0}).x;
    for (GameObject* icon : rules->Children()) CHECK(RectTransform::Of(icon)->WorldPoint({1, 0}).x < gems);
}

TEST("the hearts show the lives, and one that is regained while it dims stays lit") {
    OnScreen hud("HUD");
    auto& hearts = hud.Get<HUDHeartsModule>();
    GameObject* row = hud.Find("heartsContainer");
    auto lit = [&] {
        std::string all;
        for (GameObject* heart : row->Children()) all += heart->GetComponentInChildren<Image>()->color.r > 0.9f ? '1' : '0';
        return all;
    };
    for (int asked : {-3, 0, 1}) { hearts.Initialize(asked); CHECK_EQUAL(lit(), "1"); }
    hearts.Initialize(5);
    struct { int lives; bool instant; const char* lit; } steps[] = {
        {3, false, "11100"}, {4, false, "11110"}, {7, true, "11111"}, {-1, true, "00000"}, {1, false, "10000"}};
    for (auto& s : steps) {
        hearts.UpdateHearts(s.lives, s.instant);
        if (!s.instant) Wait(1);
        CHECK_EQUAL(lit(), s.lit);
    }
    hearts.UpdateHearts(0, false);
    Wait(0.1);
    hearts.UpdateHearts(1, false);
    Wait(1);
    CHECK_EQUAL(lit(), "10000");
    hearts.UpdateHearts(0, false);
    Wait(Frame);
    for (bool shown : {false, true}) hearts.gameObject->SetActive(shown);
    CHECK_EQUAL(lit(), "00000");
}

TEST("the progress bar moves smoothly, but not from nothing, and stays empty without an end") {
    OnScreen hud("HUD");
    auto& progress = hud.Get<HUDProgressModule>();
    auto& fill = hud.Get<Image>("progressFill");
    progress.UpdateProgress(0.4f, false);
    CHECK_NEAR(fill.fillAmount, 0.4, 1e-6);
    progress.UpdateProgress(0.9f, false);
    Wait(0.08);
    CHECK(fill.fillAmount > 0.5f && fill.fillAmount < 0.85f);
    Wait(0.5);
    CHECK_NEAR(fill.fillAmount, 0.9, 1e-6);
    CHECK(hud.Find("finishFlag")->LocalScale().x != 1);   // near the end
    for (bool shown : {false, true}) progress.gameObject->SetActive(shown);
    CHECK_EQUAL(hud.Find("finishFlag")->LocalScale().x, 1.f);   // or the next pulse would begin from there
    progress.UpdateProgress(0.89f, true);
    CHECK_EQUAL(hud.Find("finishFlag")->LocalScale().x, 1.f);

    // However often the bar flashes, it keeps its colour.
    for (float part : {0.1f, 0.2f, 0.3f}) { progress.UpdateProgress(0, true); progress.UpdateProgress(part, true); Wait(0.05); }
    Wait(0.5);
    CHECK(fill.color == NamedColor("cyan"));

    // Behind a full bar, the way to the gate may still be dangerous.
    progress.UpdateProgress(1, true);
    CHECK(!hud.Find("finishGlow")->ActiveSelf() && hud.Find("runnerMarker")->ActiveSelf());
    progress.Celebrate(true);
    CHECK(hud.Find("finishGlow")->ActiveSelf());

    progress.SetMarathonMode(true);
    progress.UpdateProgress(0.5f, true);
    CHECK_EQUAL(fill.fillAmount, 0.f);
    CHECK(!hud.Find("runnerMarker")->ActiveInHierarchy());
}

TEST("on a slider, too, the runner stands where the progress ends") {
    OnScreen hud("progress-slider", " { HUDProgressModule  @progressBar { size: [100 9]  Slider  @fillRect { fill  Image } }  @runnerMarker { at: center  size: [9 9] } }");
    auto& progress = hud.Get<HUDProgressModule>();
    progress.StartUpdates();
    progress.UpdateProgress(0.2f, true);
    CHECK_NEAR(RectTransform::Of(hud.Find("runnerMarker"))->AnchoredPosition().x, -30, 0.01);   // from the middle
}

TEST("the distance counts up to the target, and without one beyond it") {
    OnScreen hud("HUD");
    GameplayConfigSO tuning;
    auto& run = MakeRun();
    run.config = &tuning;
    tuning.scoreToAdvance = 1000;
    auto& distance = hud.Get<HUDDistanceModule>();
    struct { int score; bool endless; const char* says; } cases[] = {
        {0, false, "0 m"}, {999, false, "999 m"}, {1200, false, "1,000 m"}, {1200, true, "1,200"}};
    for (auto& c : cases) {
        run.Score = c.score;
        distance.SetMarathonMode(c.endless);
        distance.UpdateImmediate();
        CHECK_EQUAL(hud.Says("distanceText"), c.says);
    }
    run.Score = 1300;
    distance.StartTween();
    Wait(0.05);
    CHECK(hud.Says("distanceText") > "1,200" && hud.Says("distanceText") < "1,300");
    Wait(0.2);
    CHECK_EQUAL(hud.Says("distanceText"), "1,300");
}

TEST("a HUD without metres shows the plain score") {
    OnScreen hud("hud-without-metres", ": HUD { @safe { @distance.HUDDistanceModule.showAsMeters: no } }");
    GameplayConfigSO tuning;
    auto& run = MakeRun();
    run.config = &tuning;
    run.Score = 1234;
    for (GameMode mode : {GameMode::LevelRun, GameMode::Endless}) {
        run.CurrentGameMode = mode;
        hud.Get<HUD>().Reactivate();
        CHECK_EQUAL(hud.Says(mode == GameMode::Endless ? "farText" : "distanceText"), "1234");
    }
}

TEST("the HUD has a sign for every special mode, and says how much faster the levels have become") {
    struct { GameMode mode; float speed; const char *shows, *speedText; } cases[] = {
        {GameMode::LevelRun, 1.0005f, "", ""}, {GameMode::LevelRun, 1.25f, "speedMultiplierText ", "x1.25"},
        {GameMode::Modifiers, 1, "gameModeIndicator ", ""}, {GameMode::Endless, 1, "gameModeIndicator marathonIcon far ", ""}};
    for (auto& c : cases) {
        OnScreen hud("HUD");
        GameplayConfigSO tuning;
        auto& run = MakeRun();
        run.config = &tuning;
        run.CurrentGameMode = c.mode;
        RunSessionManager::Ensure().LevelSpeedMultiplier = c.speed;
        hud.Get<HUD>().Reactivate();
        std::string shows;
        for (const char* part : {"gameModeIndicator", "marathonIcon", "far", "speedMultiplierText"}) if (hud.Find(part)->ActiveInHierarchy()) shows += part + std::string(" ");
        CHECK_EQUAL(shows, c.shows);
        CHECK(*c.speedText == 0 || hud.Says("speedMultiplierText").ends_with(c.speedText));
    }
}

TEST("the pet's charge can also be a slider, and the sign of a full one stand still") {
    OnScreen hud("pet-slider", " { HUDPetModule { legacySlider: @bar  ctaPulseDuration: 0 }  @bar { size: [90 9]  Slider { maxValue: 9 }  @fillRect { fill  Image } }  @readyIcon {} }");
    auto pet = Instantiate(Assets::Find<Template>("pet"))->GetComponent<PetController>();
    hud.Get<HUDPetModule>().TryAttachPet();
    pet->SetChargeNormalized(1);
    Wait(0.2);
    CHECK_EQUAL(hud.Get<Slider>("bar").NormalizedValue(), 1.f);
    CHECK(hud.Get<Image>("fillRect").color != Color());   // it shines
    CHECK(hud.Find("bar")->LocalScale().x > 1);           // it swells
    CHECK(hud.Find("readyIcon")->ActiveSelf());
}

TEST("the collapse bar shows how close the wall is") {
    OnScreen hud("HUD");
    CollapseConfigSO config;
    auto& run = MakeRun();
    run.collapseChaser.Configure(&config);
    auto& collapse = hud.Get<HUDCollapseModule>();
    collapse.Attach(&run);
    Wait(0.1);
    CHECK(!hud.Find("barRoot")->ActiveSelf());
    run.collapseChaser.Begin(0);
    run.collapseChaser.Tick(config.startDelay, 0);        // the wall starts, 21 units on: caught up to the player
    run.collapseChaser.Begin(0);
    for (float gap = config.startingGap; gap > 5.5f; gap = run.collapseChaser.Gap()) {
        config.startDelay = 0;
        run.collapseChaser.Tick(0.5f, 0);                 // 3.5 units closer
        Wait(Frame);
        if (run.collapseChaser.Gap() != 11.5f) continue;
        CHECK(hud.Get<Image>("gapFill").color == Lerp(NamedColor("cyan"), NamedColor("white"), 0.5f));
        CHECK(!hud.Find("warningIcon")->ActiveSelf());
    }
    CHECK(hud.Find("warningIcon")->ActiveSelf());
    CHECK_NEAR(hud.Get<Image>("gapFill").fillAmount, run.collapseChaser.NormalizedGap(), 1e-6);

    GameplayModifierSO mirror;
    mirror.type = GameplayModifierType::MirrorMode;
    CHECK(hud.Find("dashHint")->WorldScale().x > 0);
    (new GameObject)->AddComponent<GameplayModifierManager>()->Add(&mirror);
    Wait(Frame);
    CHECK(hud.Find("dashHint")->WorldScale().x < 0);   // a dash is a swipe to the left there
}

TEST("a power-up's icon shows the time left, and is reused") {
    OnScreen hud("HUD");
    struct Magnet : PowerUpBaseSO { void Activate(IRun&) override {} } magnet;
    auto& powerups = hud.Get<HUDPowerupsModule>();
    powerups.ShowPowerup(&magnet, 10, 2);
    GameObject* icon = hud.Find("container")->Children()[0];
    auto says = [&](const char* part) { GameObject* o = OnScreen::Below(icon, part); return o->ActiveSelf() ? o->GetComponent<Text>()->text : "-"; };
    CHECK_EQUAL(says("countText") + " " + says("timerText"), "x2 10");
    struct { float left; const char* timer; float used; } cases[] = {{12, "12", 0}, {2.5f, "3", 0.75f}, {2, "2", 0.8f}};
    for (auto& c : cases) {
        powerups.SetTimer(&magnet, c.left);
        CHECK_EQUAL(says("timerText"), c.timer);
        CHECK_NEAR(OnScreen::Below(icon, "fillImage")->GetComponent<Image>()->fillAmount, c.used, 1e-6);
    }
    powerups.SetTimer(&magnet, 0);
    CHECK(!icon->ActiveSelf());
    powerups.ShowPowerup(&magnet, 0, 1);                  // not timed
    CHECK(icon->ActiveSelf());
    CHECK_EQUAL(says("countText") + says("timerText"), "-");
}

TEST("a power-up without a duration is shown while it waits to be activated") {
    UseGameAssets();
    auto& run = MakeRun();
    OnScreen hud("HUD");
    struct Charm : PowerUpBaseSO { void Activate(IRun&) override {} } charm;
    run.Events.RaisePowerUpCollected(&charm);
    CHECK_EQUAL(hud.Find("container")->Children().size(), 1u);
}

TEST("a run that began with changed rules shows them") {
    struct { GameMode mode; int shown; } cases[] = {{GameMode::LevelRun, 2}, {GameMode::Modifiers, 2}};
    for (auto& c : cases) {
        UseGameAssets();
        auto* modifiers = (new GameObject)->AddComponent<GameplayModifierManager>();
        GameplayModifierSO hidden;                        // has no picture
        for (const char* name : {"more-coins", "no-dash"}) modifiers->Add(Assets::Find<GameplayModifierSO>(name));
        modifiers->Add(&hidden);
        MakeRun().CurrentGameMode = c.mode;
        OnScreen hud("HUD");
        CHECK_EQUAL(int(hud.Find("modifierIconsContainer")->Children().size()), c.shown);
        CHECK_EQUAL(hud.Find("modifierIconsContainer")->ActiveSelf(), c.shown > 0);
    }
}

TEST("a rule that changes during a run can be shown as a plain picture") {
    UseGameAssets();
    Assets::LoadText("plain-rule { Image }  plain-hud: HUD { HUD.modifierIconTemplate: plain-rule }", "plain-hud.txt");
    auto* modifiers = (new GameObject)->AddComponent<GameplayModifierManager>();
    MakeRun();
    OnScreen hud("plain-hud");
    GameplayModifierSO* rule = Assets::Find<GameplayModifierSO>("no-dash");
    modifiers->Add(rule);
    hud.Get<HUD>().PopulateModifierIcons();
    CHECK(hud.Find("modifierIconsContainer")->GetComponentInChildren<Image>()->sprite == rule->icon);
}

TEST("the countdown calls back once, at its end only") {
    OnScreen screen("CountDown");
    auto& count = screen.Get<CountDownScreen>();
    std::string called;
    count.OnShow();
    count.OnOpen([&] { called += "first "; });
    Wait(1.2);
    CHECK_EQUAL(screen.Says("countText"), "GO!");
    count.OnOpen({});                                     // restarted; the callback stays
    Wait(1.2);
    CHECK_EQUAL(called, "");
    Wait(0.5);
    CHECK_EQUAL(called, "first ");
    count.OnOpen([&] { called += "second "; });
    Wait(0.5);
    count.OnHide({});
    Wait(2);
    CHECK_EQUAL(called, "first ");
}

TEST("however fast the pause menu opens, all of it is seen in the end") {
    OnScreen menu("quick-pause", ": PauseMenu { PauseMenu { panelShowDuration: 0.1  panelShowCurve: []  buttonsCurve: [] } }");
    menu.Get<AnimatedUIScreen>().OnShow();
    Wait(1);
    for (const char* part : {"blurCanvasGroup", "panel", "resumeButton"}) CHECK_EQUAL(menu.Get<CanvasGroup>(part).alpha, 1.f);
}

// ---- the revive offer ----

namespace {
struct Offer : OnScreen {
    std::string outcome;
    ContinueScreen& screen = Get<ContinueScreen>();
    Offer() : OnScreen("Continue") {
        screen.OnShow();
        ContinueScreenArgs offer{.CountdownTime = 4.5f};
        offer.OnContinue = [this] { outcome += "on "; };
        offer.OnTimeoutOrCancel = [this] { outcome += "over "; };
        screen.OnOpen(offer);
        Wait(1.5);                                        // Until then, its buttons can't be seen and take no touches.
    }
    int Seconds() const { return std::stoi(Says("timerText")); }
};
}

TEST("what the player keeps is counted from nothing, line by line, also if it was shown before") {
    OnScreen offer("kept-rewards", " { ContinueRewardsPanel  @coinsValueText { Text }  @xpValueText { Text } }");
    auto& panel = offer.Get<ContinueRewardsPanel>();
    panel.SetData("", 40, 250, 90, false);
    panel.PlayDelayedReveal(0);
    Wait(Frame);
    CHECK_EQUAL(offer.Says("xpValueText"), "+0");
    Wait(2);
    CHECK_EQUAL(offer.Says("xpValueText"), "+250");
}

TEST("a revive offer that isn't accepted runs out once") {
    Offer offer;
    Wait(1.5);
    offer.Get<Button>("continueButton").Click();          // there are no ads
    CHECK(offer.screen.IsCountingDown());
    Wait(1);
    CHECK_EQUAL(offer.outcome, "");
    Wait(1);
    offer.Get<Button>("cancelButton").Click();
    CHECK_EQUAL(offer.outcome, "over ");
}

TEST("the revive offer stands still while it waits for an ad, and goes on when there is none") {
    Offer offer;
    WithAds with;
    Assets::LoadText("test-overlay { AdLoadingOverlay @overlayPanel { fill @cancel { Button } } }", "overlay.txt");
    auto& overlay = *Instantiate(Assets::Find<Template>("test-overlay"), offer.object->Parent())->GetComponent<AdLoadingOverlay>();
    Wait(0.5);

    offer.Get<Button>("continueButton").Click();          // still loading
    CHECK(overlay.IsVisible());
    Wait(5);
    CHECK_EQUAL(offer.Seconds(), 3);
    Wait(6);                                             // loading times out
    CHECK(!overlay.IsVisible());
    CHECK(offer.screen.IsCountingDown());

    offer.Get<Button>("continueButton").Click();
    offer.screen.OnHide({});                              // this also hides the overlay
    CHECK(!overlay.IsVisible());
    with.company->Serve();
    Wait(1);
    CHECK(with.ads.IsRewardedReady("revive"));            // it is loaded, but no longer shown
    CHECK_EQUAL(offer.outcome, "");
}

TEST("an overlay that is switched off while it fades doesn't come back with its object") {
    UseGameAssets();
    auto& overlay = *Instantiate(Assets::Find<Template>("ad-loading"))->GetComponent<AdLoadingOverlay>();
    overlay.Show();
    Wait(0.5);
    overlay.HideImmediate();
    for (bool active : {false, true}) overlay.gameObject->SetActive(active);
    Wait(0.5);
    CHECK(!OnScreen::Below(overlay.gameObject, "overlayPanel")->ActiveSelf());
    World::Clear();
}

TEST("only an ad that was watched to its end revives") {
    Offer offer;
    WithAds with;
    with.ads.LoadRewarded("revive");
    for (bool rewarded : {false, true}) {
        with.company->Serve();
        Wait(2 * Frame);
        offer.Get<Button>("continueButton").Click();
        with.company->ad->closed.Give({.earned = rewarded});
        Wait(3 * Frame);
        CHECK_EQUAL(offer.screen.IsCountingDown(), !rewarded);
    }
    offer.Get<Button>("cancelButton").Click();
    CHECK_EQUAL(offer.outcome, "on ");
}

// ---- the summary ----

TEST("the summary shows the goal of the next run") {
    struct { RunResult run; const char* says; } cases[] = {
        {{.metresToGate = 40}, "40 m to the gate"},
        {{.metresToGate = 0}, "Right before the gate!"},
        {{.level = {.completed = true}}, ""},
        {{.mode = GameMode::Endless, .distance = 90, .recordBefore = 250.5f}, "161 m to your record"},
        {{.mode = GameMode::Endless, .distance = 9}, ""},
        {{.mode = GameMode::Endless, .distance = 300, .recordBefore = 250.5f}, "NEW RECORD!"},
    };
    for (auto& c : cases) {
        OnScreen summary("Summary");
        Instantiate(Assets::Find<Template>("LocalizationManager"));
        MakeRun().EndRun(c.run);
        summary.Get<AnimatedUIScreen>().OnShow();
        CHECK_EQUAL(summary.Says("recordText"), c.says);
    }
}

TEST("the summary counts up to what the whole run brought") {
    for (auto [seconds, time] : {std::pair{75.5f, "01:16"}, {74.5f, "01:14"}, {3725.f, "62:05"}, {-3.f, "00:00"}}) {
        OnScreen summary("Summary");
        MakeRun().RunTime = seconds;
        auto* session = &RunSessionManager::Ensure();
        session->SessionScore = 1234;
        session->SessionBaseCoins = 56;
        auto& screen = summary.Get<AnimatedUIScreen>();
        screen.ApplyAnimationConfig(Assets::Find<PanelAnimationConfigSO>("fade-motion"));
        screen.OnShow();
        screen.PlayShowAnimationIfConfigured();
        CHECK(summary.Says("runTimeText").ends_with(time));
        CHECK(summary.Says("yourScoreText").ends_with(": 0"));
        Wait(2);
        CHECK(summary.Says("yourScoreText").ends_with(": 1,234"));
        CHECK(summary.Says("coinsText").ends_with(">56"));
    }
}
