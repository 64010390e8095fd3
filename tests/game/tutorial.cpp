// Which moves a tip allows, which one ends it, and what is saved of it.
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/core/EventBus.h"
#include "game/core/TimeManager.h"
#include "game/level/TutorialTriggerZone.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/tutorial/TutorialManager.h"
#include "tests/game/track.h"
#include "tests/test.h"

namespace {
using Action = TutorialDismissAction;

void Do(char gesture) {
    EventBus& bus = EventBus::Instance();
    if (gesture == '^') bus.Publish(SwipeUpEvent{{{0, 1}}});
    if (gesture == 'v') bus.Publish(SwipeDownEvent{{{0, -1}}});
    if (gesture == '>') bus.Publish(SwipeRightEvent{{{1, 0}}});
    if (gesture == '<') bus.Publish(SwipeLeftEvent{{{-1, 0}}});
    if (gesture == 't') bus.Publish(TapEvent{});
}
}

TEST("lessons: each tip stops time, lets its own move through, and ends at the right swipe alone") {
    UseGameAssets();
    TutorialLevelLauncher::IsTutorialRun = true;
    auto* time = (new GameObject("time"))->AddComponent<TimeManager>();
    auto* lessons = (new GameObject("lessons"))->AddComponent<TutorialManager>();
    TutorialLevelLauncher::ClearFlag();

    const Action moves[] = {Action::Jump, Action::Slide, Action::Dash, Action::DownDash};
    for (Action move : moves) CHECK(lessons->Refuses(move));
    CHECK(lessons->IsAbilityLocked(TutorialAbilityUnlock::DoubleJump));

    const struct { Action asks; std::string goesOn, ends, allows; } cases[] = {   // of the moves above, by their places
        {Action::Jump, "v<>t", "^", "0"}, {Action::Slide, "^<>t", "v", "1"}, {Action::Dash, "^v<t", ">", "2"},
        {Action::DownDash, "^<>t", "v", "13"}, {Action::AnyInput, "<t", "v", "0123"}, {Action::AnyInput, "<t", ">", "0123"}};
    for (auto& c : cases) {
        TutorialTipSO tip, late;
        tip.tipId = EnumName(c.asks);
        tip.dismissAction = c.asks;
        if (c.asks == Action::AnyInput) tip.unlocksAbility = TutorialAbilityUnlock::DoubleJump;
        lessons->TryShowTip(&tip);
        lessons->TryShowTip(&late);
        CHECK(lessons->CurrentTip() == &tip);
        for (size_t i = 0; i < 4; i++) CHECK_EQUAL(lessons->Refuses(moves[i]), c.allows.find(char('0' + i)) == c.allows.npos);
        for (char gesture : c.goesOn) Do(gesture);
        CHECK(lessons->IsShowingTip() && time->IsPaused());
        Do(c.ends[0]);
        CHECK(!lessons->IsShowingTip() && !time->IsPaused());
        CHECK(lessons->IsTutorialCompleted(tip.tipId) && Preferences::GetInt("Tutorial_" + tip.tipId + "_Done") == 1);
    }
    for (Action move : moves) CHECK(!lessons->Refuses(move));
    CHECK(!lessons->IsAbilityLocked(TutorialAbilityUnlock::DoubleJump));
    World::Clear();
}

TEST("lessons: who is in the air learns to jump once he has landed, but the double jump at once") {
    UseGameAssets();
    for (auto ability : {TutorialAbilityUnlock::None, TutorialAbilityUnlock::DoubleJump}) {
        TutorialTipSO tip;
        tip.dismissAction = Action::Jump;
        tip.unlocksAbility = ability;
        Track track;
        track.Ground(-10, 10);
        (new GameObject("time"))->AddComponent<TimeManager>();
        auto* lessons = (new GameObject("lessons"))->AddComponent<TutorialManager>();
        Wait(0.1);
        track.Swipe<SwipeUpEvent>();
        Wait(0.1);
        auto* place = new GameObject("zone");
        place->layer = LayerIndex("Pickup");
        place->AddComponent<TutorialTriggerZone>()->tip = &tip;
        auto* box = place->AddComponent<BoxCollider>();
        box->size = {1, 20};
        box->isTrigger = true;
        Wait(0.1);
        CHECK(!track.Grounded());
        CHECK_EQUAL(lessons->IsShowingTip(), ability == TutorialAbilityUnlock::DoubleJump);
        Wait(2);
        CHECK(lessons->IsShowingTip());
    }
}
