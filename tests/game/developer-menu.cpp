// The developer menu; playtests tap through its tabs.
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/scene/assets.h"
#include "engine/scene/world.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "engine/ui/textinput.h"
#include "game/core/DebugModifier.h"
#include "game/core/EventBus.h"
#include "game/core/PlayerEvents.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/PlayerManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
struct Tuned {
    float JumpHeight = 16, MoveSpeed = 9, hidden = 1;
    int Lives = 3;
    bool unknown = false;
    void Describe(Fields& f) {
        FIELDS(JumpHeight, MoveSpeed, hidden, Lives, unknown);
        f["JumpHeight"].Range(10, 20).Editable();
        f["MoveSpeed"].Range(0, Infinity).Editable();
        f["Lives"].Editable();
        f["unknown"].Editable();
    }
};

GameObject* Menu(const char* name = "DebugScreen") {
    UseGameAssets();
    if (!Assets::Find<Template>("DebugScreen")) Assets::LoadPart("debug");
    return Instantiate(Assets::Find<Template>(name));
}
}

TEST("taps in the corner open the menu, also if its template is switched off, and time stands still until it closes") {
    Destroy(Menu());                                      // only loads the templates
    Assets::LoadText("sleeping-menu: DebugScreen { active: no }  corner { DebugMenuActivator { debugScreenPrefab: sleeping-menu } }", "corner.txt");
    Instantiate(Assets::Find<Template>("corner"));
    for (int i = 0; i < 10; i++) {
        Input::FeedTouch(0, Screen::Size() * 0.97f, i % 2 == 0);
        Frames(1);
    }
    auto menu = FindFirst<DebugScreenDynamic>();
    CHECK(menu && Time::timeScale == 0);
    Frames(1);
    menu->TogglePanel();
    CHECK_EQUAL(Time::timeScale, 1);
    World::Clear();
}

TEST("editable fields get an editor, and its changes are stored as overrides") {
    GameObject* menu = Menu();
    auto& overrides = DebugModifier::Instance();
    overrides.LivesOverride = 7;
    Frames(1);
    GameObject* rows = menu->FindChild("canvas/room/rows/leftPanelContent");
    DestroyChildren(rows);
    Tuned tuned;
    menu->GetComponent<DebugScreenDynamic>()->RenderDebugObjectFields(&tuned, TypeInfoOf<Tuned>());
    CHECK_EQUAL(rows->Children().size(), size_t(8));      // a label and an editor for each

    Slider* jump = rows->GetComponentInChildren<Slider>();
    jump->SetValue(100);
    CHECK(overrides.JumpHeightOverride == 20.f && tuned.JumpHeight == 16);
    TextInput* speed = FindObject("MoveSpeedInput")->GetComponent<TextInput>();   // without an upper end, there can't be a slider
    CHECK_EQUAL(speed->GetText(), "9");
    for (const char* typed : {" 12.5 ", "fast"}) speed->onEndEdit(typed);
    CHECK(overrides.MoveSpeedOverride == 12.5f);
    speed->onEndEdit("-3");
    CHECK(overrides.MoveSpeedOverride == 0.f);
    TextInput* lives = FindObject("LivesInput")->GetComponent<TextInput>();
    CHECK_EQUAL(lives->GetText(), "7");
    for (auto [typed, expected] : {std::pair{"x5", 7}, {" +5 ", 5}, {"5.5", 5}, {"99999999999", 5}, {"-2", -2}}) {
        lives->onEndEdit(typed);
        CHECK_EQUAL(*overrides.LivesOverride, expected);
    }
    rows->GetComponentInChildren<Toggle>()->Set(true);    // there is no override of that name
    CHECK(!tuned.unknown);
    overrides.ResetAll();
}

TEST("the developer menu does without tabs, a log and texts on its controls, and may be called before its first frame") {
    Assets::LoadText(R"(
        bare-button { Button }
        bare-toggle { Toggle }
        BareMenu: DebugScreen { DebugScreenDynamic { tabButtonPrefab: none  buttonPrefab: bare-button  togglePrefab: bare-toggle } }
    )", "bare-menu.txt");
    GameObject* bare = Menu("BareMenu");
    Destroy(bare->FindChild("canvas/room/state/logView/logText"));
    auto menu = bare->GetComponent<DebugScreenDynamic>();
    menu->RenderActiveTab();
    menu->RenderDebugObjectFields(nullptr, TypeInfoOf<Tuned>());
    LogCatcher log("tabButtonPrefab not assigned");
    Frames(2);
    bare->GetComponentInChildren<Toggle>()->Set(true);
    bare->FindChild("canvas/room/state/buttons/clearLogsButton")->GetComponent<Button>()->Click();
    CHECK(bare->FindChild("canvas/room/rows/leftPanelContent/ResumeBtn"));
}

TEST("god mode is announced by each of its switches") {
    Menu();
    auto* profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
    Frames(1);
    int heard = 0;
    auto token = EventBus::Instance().SubscribeWithToken<PlayerEvents::PlayerGodModeChangedEvent>([&](auto& e) { heard += e.GodMode == profile->GodMode(); });
    FindObject("God ModeToggle")->GetComponent<Toggle>()->Set(true);
    CHECK_EQUAL(heard, 1);
    profile->SetGodMode(false);
    FindObject("GodModeToggle")->GetComponent<Toggle>()->Set(true);
    CHECK_EQUAL(heard, 3);
}

TEST("the newest line of the log is seen at once, unless the reader has scrolled up") {
    auto* view = RectTransform::Of(Menu()->FindChild("canvas/room/state/logView"));
    Text* lines = view->GetComponentInChildren<Text>();
    Frames(1);
    auto isNextLineSeen = [&] {
        lines->text += std::string(150, 'x');
        Frames(1);
        return view->ContainsScreenPoint(lines->Transform()->ScreenPoint({0.5f, 0}) + Vec2{0, 1});
    };
    for (int i = 0; i < 5; i++) CHECK(isNextLineSeen());  // one is lower than the view, and all together are higher
    lines->Transform()->SetAnchoredPosition({0, -40});
    CHECK(!isNextLineSeen());
}

TEST("a rule that is switched on begins with its own value") {
    Menu();
    auto& rules = *Instantiate(Assets::Find<Template>("GameplayModifierManager"))->GetComponent<GameplayModifierManager>();
    Frames(1);
    FindObject("MODYFIKATORYTabBtn")->GetComponent<Button>()->Click();
    for (auto& rule : rules.Database()->modifiers) {
        FindObject(rule->id + "Toggle")->GetComponent<Toggle>()->Set(true);
        CHECK(rules.Has(rule->type));
        CHECK_EQUAL(rules.GetRuntimeValue(rule.get()), rule->value);
    }
}
