// The developer menu; playtests tap through its tabs.
#include "engine/scene/assets.h"
#include "engine/ui/controls.h"
#include "engine/ui/textinput.h"
#include "game/core/DebugModifier.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
struct Tuned {
    float JumpHeight = 16, hidden = 1;
    int Lives = 3;
    bool unknown = false;
    void Describe(Fields& f) {
        FIELDS(JumpHeight, hidden, Lives, unknown);
        f["JumpHeight"].Range(10, 20).Editable();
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
    CHECK_EQUAL(rows->Children().size(), size_t(6));      // a label and an editor for each

    Slider* jump = rows->GetComponentInChildren<Slider>();
    jump->SetValue(100);
    CHECK(overrides.JumpHeightOverride == 20.f && tuned.JumpHeight == 16);
    TextInput* lives = rows->GetComponentInChildren<TextInput>();
    CHECK_EQUAL(lives->GetText(), "7");
    for (auto [typed, expected] : {std::pair{"x5", 7}, {" +5 ", 5}, {"5.5", 5}, {"99999999999", 5}, {"-2", -2}}) {
        lives->onEndEdit(typed);
        CHECK_EQUAL(*overrides.LivesOverride, expected);
    }
    rows->GetComponentInChildren<Toggle>()->Set(true);    // there is no override of that name
    CHECK(!tuned.unknown);
    overrides.ResetAll();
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
