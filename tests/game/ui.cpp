// Screens: navigation, dialogs, toasts, and the tweens that move them.
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/EventBus.h"
#include "game/hud/HUD.h"
#include "game/run/GameplayManager.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/AnimatedUIScreen.h"
#include "game/ui/AnimatorExtensions.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ToastManager.h"
#include "game/ui/UIAnimationHelper.h"
#include "game/ui/UIAnimator.h"
#include "game/ui/UIManager.h"
#include "game/ui/UITypewriter.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
std::string events;
struct ProbeScreen : AnimatedUIScreen {
    void OnOpen(const ScreenArgs& args) override {
        auto* s = args.As<std::string>();
        events += Id + ":open" + (s ? "(" + *s + ") " : " ");
        if (s && *s == "nothing") UIManager::Instance->Hide(Id);
        if (s && *s == "trouble") throw std::runtime_error("fails on purpose");
    }
    void OnClose(const ScreenArgs&) override { events += Id + ":close "; }
    void Describe(Fields& f) { AnimatedUIScreen::Describe(f); }
};
COMPONENT(ProbeScreen)

// A screen manager with three screens, a dialog, a loading screen and an overlay; all but the loading screen take 0.2 s to go.
struct ScreenRoom {
    UIManager* ui;
    ScreenRoom() {
        UseGameAssets();
        static bool once = false;
        if (!std::exchange(once, true)) Assets::LoadText(R"(
            probe { fill ProbeScreen }
            probe-hud { fill HUD @coinIconTarget { size: [10 10] } }
            probe-motion: PanelAnimationConfigSO { show { type: None } hide { type: Alpha fromAlpha: 1 toAlpha: 0 duration: 0.1875 } }
            probe-fade: PanelAnimationConfigSO { show { type: Alpha } hide { type: Alpha duration: 0.125 } }
            glow { fill ProbeScreen { animationConfig: probe-fade } }
            probe-list: UIScreenTypeListSO { screens: [
                { id: A prefabResourcePath: probe animationConfig: probe-motion }   { id: B prefabResourcePath: probe animationConfig: probe-motion }
                { id: C prefabResourcePath: probe animationConfig: probe-motion }   { id: Loading prefabResourcePath: probe }
                { id: D prefabResourcePath: probe group: Dialog animationConfig: probe-motion }
                { id: Dialog prefabResourcePath: Dialog group: Dialog }   { id: Broken prefabResourcePath: nowhere }
                { id: PauseMenu prefabResourcePath: probe group: Overlay } { id: Summary prefabResourcePath: probe group: Screen }
                { id: HUD prefabResourcePath: probe-hud group: HUD }
                { id: Glow prefabResourcePath: glow group: Overlay animationConfig: probe-fade } ] }
            probe-manager { Canvas UIManager { screenListSO: probe-list }
                @screenGroup { fill } @hudGroup { fill } @dialogGroup { fill } @overlayGroup { fill } @notificationGroup { fill } @bannerGroup { fill } }
        )", "probe.txt");
        ui = Instantiate(Assets::Find<Template>("probe-manager"))->GetComponent<UIManager>();
        events.clear();
    }
    std::string Open() const {                            // what exists, hidden ones in brackets
        std::string out;
        for (std::string id : {"A", "B", "C", "Loading", "D"})
            if (auto* s = ui->GetScreen<UIScreen>(id)) out += s->IsVisible() ? id + " " : "(" + id + ") ";
        return out;
    }
};
}

TEST("navigation keeps the screens below, and goes back to them") {
    ScreenRoom s;
    s.ui->Show("Loading");
    s.ui->Show("A", "first");
    CHECK_EQUAL(s.Open(), "A ");                          // a loading screen below another is closed at once
    s.ui->Show("B");
    s.ui->Show("C");
    Wait(0.25);
    CHECK_EQUAL(s.Open(), "(A) (B) C ");
    events.clear();
    s.ui->Show("A", "again");                             // the screens above it are closed, the hidden one at once
    Wait(0.25);
    CHECK_EQUAL(s.Open(), "A ");
    CHECK_EQUAL(events, "B:close A:open(again) C:close ");

    s.ui->Show("B");
    Wait(0.25);
    events.clear();
    s.ui->Back();
    s.ui->Back();                                         // while the first one still runs
    Wait(0.25);
    CHECK_EQUAL(events, "B:close A:open ");
    s.ui->Back();
    Wait(0.25);
    CHECK_EQUAL(s.Open(), "");
    s.ui->Back();
    CHECK_EQUAL(s.ui->GetOpenScreensCount(), 0);
}

TEST("a close that is interrupted neither destroys the screen that was shown again nor blocks Back") {
    ScreenRoom s;
    s.ui->Show("A");
    s.ui->Show("B");
    Wait(0.25);
    s.ui->Back();
    Wait(0.1);
    events.clear();
    s.ui->Show("B", "back again");                        // while it is being hidden
    Wait(0.5);
    CHECK_EQUAL(s.Open(), "(A) B ");
    CHECK_EQUAL(events, "B:open(back again) ");
    auto group = s.ui->GetScreen<UIScreen>("B")->GetComponent<CanvasGroup>();
    CHECK(group->interactable);
    CHECK(group->blocksRaycasts);
    CHECK_EQUAL(group->alpha, 1);

    s.ui->Back();
    Wait(0.1);
    s.ui->gameObject->SetActive(false);                   // this ends its routines, and so the close
    s.ui->gameObject->SetActive(true);
    Wait(0.1);
    CHECK_EQUAL(s.Open(), "A ");

    s.ui->Show("B");
    Wait(0.25);
    s.ui->Back();
    s.ui->HideAll();
    s.ui->Show("A", "new");                               // another instance than the one that fades
    Wait(0.25);
    CHECK_EQUAL(s.Open(), "A ");
    s.ui->Show("C");
    Wait(0.25);
    s.ui->Back();
    Wait(0.1);
    events.clear();
    s.ui->Show("A", "wanted");                            // not opened again without its arguments when Back ends
    Wait(0.25);
    CHECK_EQUAL(s.Open(), "A ");
    CHECK_EQUAL(events, "A:open(wanted) C:close ");
}

TEST("a screen that closes itself while it opens is closed, and can be opened again") {
    ScreenRoom s;
    for (int i = 0; i < 2; i++) {
        s.ui->Show("Glow", "nothing");
        Wait(0.25);
        CHECK(!s.ui->GetScreen<UIScreen>("Glow"));
    }
    s.ui->Show("Glow");
    Wait(0.25);
    CHECK(s.ui->IsScreenActive("Glow"));
}

TEST("a screen that fails while it opens is there all the same, and leads back") {
    LogCatcher log("on purpose");
    ScreenRoom s;
    s.ui->Show("A");
    s.ui->Show("B", "trouble");
    Wait(0.25);
    CHECK_EQUAL(s.Open(), "(A) B ");
    s.ui->Back();
    Wait(0.25);
    CHECK_EQUAL(s.Open(), "A ");
}

TEST("queued dialogs come one after the other, however they are closed") {
    LogCatcher log("'Broken'");
    ScreenRoom s;
    int before = LogErrorCount();
    for (auto [text, priority] : {std::pair("first", 1), {"low", 1}, {"five", 5}, {"five too", 5}, {"three", 3}}) s.ui->ShowDialogQueued("D", text, priority);
    s.ui->ShowDialogQueued("Broken", {}, 9);              // can't be shown: it must not hold up the others
    CHECK_EQUAL(events, "D:open(first) ");
    std::string order;
    for (int i = 0; i < 5; i++) {
        events.clear();
        if (i % 2) s.ui->Hide("D"); else s.ui->BackDialog();
        Wait(0.25);
        order += events;
    }
    CHECK_EQUAL(order, "D:close D:open(five) D:close D:open(five too) D:close D:open(three) D:close D:open(low) D:close ");
    CHECK(LogErrorCount() > before);
    CHECK_EQUAL(s.ui->GetOpenDialogsCount(), 0);
}

TEST("each press of Back closes a dialog, also after one that was shown twice") {
    ScreenRoom s;
    for (const char* id : {"D", "Dialog", "Dialog"}) s.ui->ShowDialog(id);
    s.ui->BackDialog();
    CHECK(s.ui->IsDialogOnTop("D"));                      // its close button works at once
    Wait(0.1);
    CHECK(!s.ui->GetScreen<UIScreen>("Dialog") && s.ui->IsScreenActive("D"));
    s.ui->BackDialog();
    Wait(0.25);
    CHECK(!s.ui->GetScreen<UIScreen>("D"));
}

TEST("wrong ids are reported and change nothing") {
    ScreenRoom s;
    LogCatcher log;
    const std::string& said = log.said;
    s.ui->Show("Nope");
    s.ui->Hide("Nope");
    s.ui->Hide("A");                                      // not open: no error
    s.ui->Show("Broken");
    CHECK(said.find("[UI] Screen 'Nope' not found in configuration. Registered screens: A, B, Broken, C, D, Dialog, Glow, HUD, Loading, PauseMenu, Summary") != said.npos);
    CHECK(said.find("[UI] Screen 'Nope' not found.") != said.npos);
    CHECK(said.find("[UI] Cannot load prefab for screen 'Broken' (path: 'nowhere').") != said.npos);
    CHECK(said.find("[UI] Failed to create screen 'Broken'.") != said.npos);
    CHECK(said.find("'A'") == said.npos);
    CHECK(s.ui->HasScreen("A") && !s.ui->HasScreen("Nope"));
}

TEST("screens follow the current run") {
    ScreenRoom s;
    auto* first = (new GameObject("run"))->AddComponent<GameplayManager>();
    GameplayManager::OnGameplayManagerCreated.Raise();
    first->Events.RaiseGameStarted();
    first->Events.RaiseGameStarted();
    CHECK(s.ui->IsScreenActive("HUD"));
    CHECK_EQUAL(s.ui->GetCoinsTargetRect()->gameObject->name, "coinIconTarget");
    first->Events.RaiseGamePaused();
    CHECK(s.ui->IsScreenActive("PauseMenu"));
    first->Events.RaiseGameResumed();
    first->Events.RaiseGameResumed();
    CHECK(!s.ui->IsScreenActive("PauseMenu"));
    events.clear();
    first->Events.RaiseGameOver();
    CHECK_EQUAL(events, "Summary:open ");
    s.ui->Hide("HUD");
    Frames(1);
    CHECK(!s.ui->GetCoinsTargetRect());
}

TEST("a screen that waits before it fades still keeps touches from the one below") {
    ScreenRoom s;
    Assets::LoadText("probe-late: PanelAnimationConfigSO { hide { type: Alpha  delay: 0.25  duration: 0.125 } }", "late.txt");
    s.ui->Show("A");
    auto screen = s.ui->GetScreen<ProbeScreen>("A");
    auto group = screen->GetComponent<CanvasGroup>();
    screen->ApplyAnimationConfig(Assets::Find<PanelAnimationConfigSO>("probe-late"));
    screen->HideWithAnimation({}, {});
    Wait(0.2);
    CHECK(group->alpha == 1 && group->blocksRaycasts && !group->interactable);
    Wait(0.1);
    CHECK(group->alpha < 1 && !group->blocksRaycasts);
    Wait(0.2);
    CHECK(!screen->IsVisible());
}

TEST("a screen that closes in another way than it opens looks as before when it comes back") {
    ScreenRoom s;
    s.ui->Show("A");
    auto screen = s.ui->GetScreen<ProbeScreen>("A");
    auto* rect = RectTransform::Need(screen->gameObject);
    PanelAnimationConfigSO motion;
    motion.hide.toY = motion.hide.moveDelta.y = motion.show.moveDelta.y = 500;
    screen->ApplyAnimationConfig(&motion);
    using enum UIAnimationType;
    for (auto [show, hide] : {std::pair{Alpha, ScaleY}, {None, SlideY}, {Alpha, MoveBy}, {MoveBy, ScaleY}})
        for (double moment : {0.1, 0.3}) {                // it comes back while it closes, or afterwards
            motion.show.type = show;
            motion.hide.type = hide;
            for (double open : {0.1, 0.3}) {              // the first time, it is closed again while it opens
                screen->HideWithAnimation({}, {});
                Wait(moment);
                UIAnimationHelper::ShowWithAnimation(&*screen, {});
                Wait(open);
            }
            CHECK(screen->canvasGroup->alpha == 1 && screen->gameObject->LocalScale() == Vec3(1, 1, 1));
            CHECK(rect->AnchoredPosition() == Vec2(0, show == MoveBy ? 500 : 0));
        }

    motion.show = UIAnimationSettings::DefaultShow();
    motion.show.delay = 0.25f;
    screen->OnHide({});
    UIAnimationHelper::ShowWithAnimation(&*screen, {});
    Wait(0.2);
    CHECK_EQUAL(screen->canvasGroup->alpha, 0);           // it doesn't flash up before it grows
    Wait(0.4);
    CHECK(screen->canvasGroup->alpha == 1 && screen->canvasGroup->interactable);
}

TEST("a screen that is closed while it opens doesn't light up") {
    ScreenRoom s;
    s.ui->Show("Glow");
    Wait(0.05);
    auto group = s.ui->GetScreen<ProbeScreen>("Glow")->GetComponent<CanvasGroup>();
    const float before = group->alpha;
    CHECK(before > 0 && before < 0.5f);
    s.ui->Hide("Glow");
    Frames(1);
    CHECK(group->alpha <= before);
}

TEST("notices give way to a menu, but not while they fade") {
    ScreenRoom s;
    Assets::LoadText(R"(probe-notices { fill @road {} @top {} @corner {}
        @notices { fill  NoticePlace { inRun: @road  besideTopBar: @top  elsewhere: @corner }  @note { CanvasGroup } } })", "notices.txt");
    Instantiate(Assets::Find<Template>("probe-notices"));
    GameObject* notices = FindObject("notices");
    auto note = FindObject("note")->GetComponent<CanvasGroup>();
    auto placeAfter = [&](float seconds) { Wait(seconds); return notices->Parent()->name; };
    s.ui->Show("HUD");
    CHECK_EQUAL(placeAfter(0.3f), "road");
    Time::timeScale = 0;                                  // a time freeze, without a menu
    CHECK_EQUAL(placeAfter(0.3f), "road");
    Time::timeScale = 1;
    s.ui->Show("PauseMenu");
    note->alpha = 0.5f;
    CHECK_EQUAL(placeAfter(0.3f), "road");
    note->alpha = 1;
    CHECK_EQUAL(placeAfter(0.3f), "corner");
    s.ui->Hide("PauseMenu");
    note->gameObject->SetActive(false);
    CHECK_EQUAL(placeAfter(0.02f), "road");               // nobody sees it
}

TEST("the dialog shows the buttons that have something to do, and closes before it calls back") {
    ScreenRoom s;
    std::string called;
    auto visible = [&] {
        std::string out;
        for (const char* b : {"okButton", "confirmButton", "cancelButton"}) if (FindObject(b)) out += std::string(b) + " ";
        return out;
    };
    s.ui->Show("Dialog", std::tuple("Title", "Message"));
    CHECK_EQUAL(visible(), "okButton ");
    s.ui->Show("Dialog", std::tuple("Title", "Message", nullptr, [] {}));
    CHECK_EQUAL(visible(), "cancelButton ");
    DialogArgs args{.Title = "Buy?"};
    args.OnConfirm = [&] { called += "yes"; called += s.ui->GetOpenDialogsCount() == 0 ? " closed" : " open"; };
    args.OnCancel = [&] { called += "no"; };
    args.ConfirmLabel = "Pay";
    int built = 0;
    args.ContentBuilder = [&](RectTransform*) { built++; };
    s.ui->HideAll();
    s.ui->Show("Dialog", args);
    CHECK_EQUAL(visible(), "confirmButton cancelButton ");
    CHECK_EQUAL(FindObject("confirmButton")->GetComponentInChildren<Text>()->Shown(), "Pay");
    CHECK_EQUAL(FindObject("CustomContent")->SiblingIndex() + 1, FindObject("messageText")->SiblingIndex());
    auto* confirm = FindObject("confirmButton")->GetComponent<Button>().operator->();
    confirm->Click();                                     // too soon: probably a double tap on what opened it
    CHECK_EQUAL(called, "");
    Wait(0.3);
    confirm->Click();
    CHECK_EQUAL(called, "yes closed");
    CHECK_EQUAL(built, 1);
}

TEST("toasts wait for their turn, stack upwards and close up") {
    ScreenRoom s;
    auto* toasts = (new GameObject("toasts"))->AddComponent<ToastManager>();
    Time::timeScale = 0;
    for (const char* text : {"one", "two", "three", "four"}) toasts->Show(text, ToastManager::ToastType::Info, 1.f);
    Wait(0.5);
    auto container = FindObject("ToastContainer");
    auto state = [&] {
        std::string out;
        for (GameObject* t : container->Children()) out += t->GetComponentInChildren<Text>()->text + " " + std::to_string(int(RectTransform::Of(t)->AnchoredPosition().y)) + " ";
        return out;
    };
    CHECK_EQUAL(state(), "one 0 two 70 three 140 ");
    Wait(1);
    CHECK_EQUAL(state(), "four 0 ");
    toasts->Show("five");
    Frames(1);
    int before = LogErrorCount();
    toasts->ClearAll();                                   // in the middle of a fade
    Wait(0.5);
    CHECK_EQUAL(state(), "");
    CHECK_EQUAL(LogErrorCount(), before);
}

TEST("toasts: one that is waiting or seen isn't repeated, and what doesn't fit into a smaller place waits") {
    ScreenRoom s;
    Assets::LoadText(R"(
        bread { fill: [0 - 0 0]  size: [0 40]  LayoutElement { minHeight: 40 }  Text }
        toaster { fill  ToastManager { toastPrefab: bread  toastContainer: @rack  toastSpacing: 10  defaultDuration: 2 }  @rack { at: top  size: [300 140] } }
    )", "toaster.txt");
    auto toasts = Instantiate(Assets::Find<Template>("toaster"), s.ui->gameObject)->GetComponent<ToastManager>();
    auto rack = RectTransform::Need(FindObject("rack"));
    auto seen = [&] {
        std::string out;
        for (GameObject* t : rack->gameObject->Children()) out += t->GetComponentInChildren<Text>()->text + " " + std::to_string(int(RectTransform::Of(t)->AnchoredPosition().y)) + " ";
        return out;
    };
    for (const char* text : {"one", "two", "one", "three", "four", "four"}) toasts->Show(text);
    Wait(0.1);
    CHECK_EQUAL(seen(), "one 0 two 50 three 100 ");       // the newest is at the top
    Wait(1);
    toasts->Show("one");                                  // stays for another two seconds
    rack->SetHeight(40);
    Wait(0.1);
    CHECK_EQUAL(seen(), "one 0 ");
    rack->SetHeight(140);
    Wait(0.1);
    CHECK_EQUAL(seen(), "one 0 two 50 three 100 ");       // they were interrupted, and return before those that haven't been seen
    Wait(1.6);
    CHECK_EQUAL(seen(), "one 0 two 50 three 100 ");       // for their full time
    rack->SetHeight(40);
    Wait(0.1);
    rack->SetHeight(140);
    Wait(0.1);
    CHECK_EQUAL(seen(), "one 0 four 50 ");              // but not a second time, once they could be read
    Wait(4);
    CHECK_EQUAL(seen(), "");
}

TEST("easing: curves go from 0 to 1, in their shapes") {
    using Animation::EasingType;
    for (int i = 0; i < 12; i++) {
        CHECK_NEAR(Ease::Of(EasingType(i))(0), 0, 1e-6);
        CHECK_NEAR(Ease::Of(EasingType(i))(1), 1, 1e-6);
    }
    struct { EasingFunction ease; float at, value; } cases[] = {
        {Ease::InOutQuad, 0.5f, 0.5f}, {Ease::InOutCubic, 0.75f, 0.9375f}, {Ease::OutBack, 0.5f, 1.087698f}, {Ease::InBack, 0.42f, -0.1f}, {Ease::OutBounce, 0.5f, 0.765625f},
        {Ease::OutBounce, 0.25f, 0.472656f}, {Ease::OutBounce, 0.75f, 0.972656f}, {Ease::OutElastic, 0.5f, 1.015625f}, {Ease::InElastic, 0.5f, -0.015625f},
    };
    for (auto& c : cases) CHECK_NEAR(c.ease(c.at), c.value, 1e-3);
    for (int unknown : {12, -1}) CHECK_EQUAL(Ease::Of(EasingType(unknown))(0.5f), Ease::OutQuad(0.5f));
}

TEST("tweens start at once, run on real time and end exactly") {
    auto* runner = (new GameObject("runner"))->AddComponent<CanvasGroup>();
    auto* o = new GameObject("o");
    Time::timeScale = 0;
    int done = 0;
    auto count = [&] { done++; };
    AnimHelper::Scale(runner, o, {2, 2, 2}, {4, 4, 4}, 0.25f, AnimHelper::Ease::Linear, count);
    CHECK_NEAR(o->LocalScale().x, 2.125, 1e-5);           // the first step is made in the frame that starts it
    Wait(0.125);
    CHECK_NEAR(o->LocalScale().x, 3.125, 1e-5);
    Wait(0.25 - 0.125 - Frame);
    CHECK_EQUAL(done, 0);
    Frames(1);
    CHECK(done == 1 && o->LocalScale() == Vec3(4, 4, 4));

    AnimHelper::ScaleTo(runner, o, {}, 0.25f, [limit = 0.5f](float t) { return std::min(t, limit); });   // the caller's own ease
    Wait(0.2);
    CHECK_EQUAL(o->LocalScale(), Vec3(2, 2, 2));
    Wait(0.1);
    CHECK_EQUAL(o->LocalScale(), Vec3());

    AnimHelper::Scale(runner, o, {1, 1, 1}, {3, 3, 3}, 0, nullptr, count);
    CHECK(done == 2 && o->LocalScale() == Vec3(3, 3, 3));
    CHECK(!AnimHelper::ScaleTo(runner, nullptr, {}, 1, nullptr, count) && !AnimHelper::ScaleTo(nullptr, o, {}, 1, nullptr, count));

    // Those that come back to where they began, whatever lies between.
    o->SetLocalPosition({0.1f, 0.7f, 3});
    Quat turn = Quat::Euler({0, 0, 33});
    o->SetLocalRotation(turn);
    auto* sprite = o->AddComponent<SpriteRenderer>();
    sprite->color = {0.3f, 0.2f, 0.1f, 0.9f};
    AnimHelper::PunchScale(runner, o);
    AnimHelper::PunchRotation(runner, o);
    AnimHelper::Shake(runner, o);
    AnimHelper::FlashColor(runner, sprite, {});
    Wait(0.1);
    CHECK(o->LocalScale().x > 3);
    CHECK(!(o->LocalRotation() == turn));
    CHECK(!(o->LocalPosition() == Vec3(0.1f, 0.7f, 3)));
    CHECK(sprite->color.r > 0.3f);
    Wait(0.3);
    CHECK_EQUAL(o->LocalScale(), Vec3(3, 3, 3));
    CHECK_EQUAL(o->LocalRotation(), turn);
    CHECK_EQUAL(o->LocalPosition(), Vec3(0.1f, 0.7f, 3));
    CHECK_EQUAL(sprite->color, Color(0.3f, 0.2f, 0.1f, 0.9f));

    std::string told;
    AnimHelper::DoOverTime(runner, 0, [&](float t) { told += std::to_string(int(t)); }, nullptr, [&] { told += " done"; });
    CHECK_EQUAL(told, "1 done");
    auto handle = AnimHelper::Delay(runner, 0.1f, count);
    runner->StopRoutine(handle);
    Wait(0.2);
    CHECK_EQUAL(done, 2);
}

TEST("tweens of the canvas: curves, cancelling and game time") {
    auto* runner = (new GameObject("runner"))->AddComponent<CanvasGroup>();
    auto* rect = RectTransform::Of(runner->gameObject);
    Curve high = Curve::Linear(0, 0, 1, 2);               // overshoots places, but neither opacity nor size
    runner->StartRoutine(UIAnimator::AnimateMove(rect, {0, 0}, {100, 0}, 0.125f, {}, &high));
    runner->StartRoutine(UIAnimator::AnimateAlpha(runner, 0, 0.5f, 0.125f, {}, &high));
    Wait(0.125 - Frame);
    CHECK_NEAR(rect->AnchoredPosition().x, 200, 1e-3);
    CHECK_NEAR(runner->alpha, 0.5, 1e-6);
    Frames(1);
    CHECK(rect->AnchoredPosition() == Vec2(100, 0));

    std::string told;
    auto write = [&](float v) { told += std::to_string(int(v)) + " "; };
    auto done = [&] { told += "done "; };
    runner->StartRoutine(UIAnimator::Tween01(1, write, done, nullptr, UIAnimator::EaseType::Linear, true, [] { return true; }));
    CHECK_EQUAL(told, "");
    runner->StartRoutine(UIAnimator::Tween(2, 4, 0, write, done));
    CHECK_EQUAL(told, "4 done ");
    Time::timeScale = 0;
    Frames(1);
    told.clear();
    runner->StartRoutine(UIAnimator::Tween01(0.01f, write, done, nullptr, UIAnimator::EaseType::Linear, false));
    Wait(0.1);
    CHECK(told.find("done") == told.npos);
    Time::timeScale = 1;
    Wait(0.1);
    CHECK(told.ends_with("1 done "));
}

TEST("a typewriter shows letters in time, and all of them when it is stopped") {
    UseGameAssets();
    auto* label = (new GameObject("label"))->AddComponent<Text>();
    auto* writer = label->gameObject->AddComponent<UITypewriter>();
    writer->charactersPerSecond = 64;
    int done = 0;
    writer->Play("<b>0123456789</b>", [&] { done++; });
    CHECK_EQUAL(label->maxVisibleCharacters, 0);
    Wait(5 * Frame);
    CHECK_EQUAL(label->maxVisibleCharacters, 5);
    Wait(5 * Frame);
    CHECK_EQUAL(done, 1);
    CHECK_EQUAL(label->maxVisibleCharacters, -1);
    CHECK(!writer->IsPlaying());
    writer->Play("", [&] { done++; });
    CHECK_EQUAL(done, 2);
    writer->Play("", [&] { writer->Play("then this"); });
    CHECK(writer->IsPlaying());
    writer->Play("again", [&] { done++; });
    label->gameObject->SetActive(false);
    CHECK(done == 2 && label->maxVisibleCharacters == -1);
    writer->Play("and again", [&] { done++; });
    writer->SetEnabled(false);
    CHECK(done == 2 && label->maxVisibleCharacters == -1);
    writer->Play("at once", [&] { done++; });
    CHECK_EQUAL(done, 3);
    CHECK_EQUAL(label->text, "at once");
    CHECK_EQUAL(label->maxVisibleCharacters, -1);
}

TEST("an animator changes its state by parameters, and raises OnStateExit") {
    Assets::LoadText(R"(probe-states: AnimatorController {
        parameters: [{ name: Collect } { name: open  type: Bool }]
        states: [{ name: Idle clip { loop  y: [[0 0 1 1] [1 1 1 1]] } } { name: Gone clip { length: 0.25 scale: [[0 1] [0.25 0]] } onExit: return }]
        transitions: [{ to: Gone when: Collect } { from: Gone to: Idle atEnd }]
    })", "probe.txt");
    auto* a = (new GameObject("a"))->AddComponent<Animator>();
    AnimatorExtensions::SetTriggerSafe(a, "Collect");     // no controller yet
    a->controller = Assets::Find<AnimatorController>("probe-states");
    a->Rebind();
    a->Advance(1.25f);
    CHECK_NEAR(a->gameObject->LocalPosition().y, 0.25, 1e-5);
    AnimatorExtensions::SetTriggerSafe(a, "open");        // not a trigger
    CHECK(AnimatorExtensions::HasParameter(a, "open") && a->Get("open") == 0);

    std::string left;
    EventToken token = a->OnStateExit.Listen([&](const AnimatorState& s) { left += s.name + ":" + s.onExit + " "; });
    AnimatorExtensions::SetTriggerSafe(a, "Collect");
    a->Advance(0);
    CHECK_EQUAL(a->StateName(), "Gone");
    a->Advance(0.125f);
    CHECK(a->gameObject->LocalScale().x < 1);
    a->Advance(0.25f);
    CHECK_EQUAL(a->StateName(), "Idle");                  // the trigger was used up
    CHECK_EQUAL(left, "Idle: Gone:return ");
    CHECK(a->gameObject->LocalScale() == Vec3(1, 1, 1));
}
