// The developer menu; playtests tap through its tabs.
#include "engine/scene/assets.h"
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
#include "tests/test.h"

namespace {
struct Tuned {
    float JumpHeight = 16, MoveSpeed = 9, hidden = 1;
    int Lives = 3;
    bool unknown = false;
    void Describe(Fields& f) {
        FIELDS(JumpHeight, MoveSpeed, hidden, Lives, unknown);
        f["JumpHeight"].Range(10, 20).Editable();
        f["MoveSpeed"].Editable();
        f["Lives"].Editable();
        f["unknown"].Editable();
    }
};

GameObject* Menu() {
    UseGameAssets();
    if (!Assets::Find<Template>("DebugScreen")) Assets::LoadPart("debug");
    return Instantiate(Assets::Find<Template>("DebugScreen"));
}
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
    TextInput* speed = FindObject("MoveSpeedInput")->GetComponent<TextInput>();   // without a range, there can't be a slider
    CHECK_EQUAL(speed->GetText(), "9");
    for (const char* typed : {" 12.5 ", "fast"}) speed->onEndEdit(typed);
    CHECK(overrides.MoveSpeedOverride == 12.5f);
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
