// What developers change while the game runs.
#include "engine/input/input.h"
#include "engine/scene/object.h"
#include "game/core/DebugModifier.h"
#include "game/core/TimeManager.h"
#include "game/debug/CornerTaps.h"
#include "game/run/DebugConfigSO.h"
#include "tests/game/setup.h"
#include "tests/test.h"
#include <stdexcept>

TEST("debug overrides go into a file and come back; those of dash and collapse stay as they are") {
    DebugModifier store;
    CHECK(store.ToJson().starts_with("{\n    \"CategoryChanceModifiers\": [],\n    \"HasMoveSpeedOverride\": false,\n    \"MoveSpeedOverride\": 0.0,"));
    store.CategoryChanceModifiers["Coins"] = 0;
    store.MoveSpeedOverride = 0.f;
    store.GodModeOverride = true;
    store.LivesOverride = 3;
    store.DashDistanceOverride = 5.f;
    std::string file = store.ToJson();

    store = {};
    store.JumpHeightOverride = 9.f;
    store.CollapseEnabledOverride = false;
    store.FromJson(file);
    CHECK(store.MoveSpeedOverride == 0.f && store.GodModeOverride == true && store.LivesOverride == 3 && store.CategoryChanceModifiers.at("Coins") == 0);
    CHECK(!store.JumpHeightOverride && !store.CoinsOverride && !store.DashDistanceOverride && store.CollapseEnabledOverride == false);

    store.FromJson(R"({"CategoryChanceModifiers":[{"category":"Coins","value":1},{"category":"Coins","value":0.5}],"HasGemsOverride":true,"GemsOverride":"many"})");
    CHECK(store.CategoryChanceModifiers.at("Coins") == 0.5f && store.GemsOverride == 0 && !store.LivesOverride);
    bool refused = false;
    try { store.FromJson("{\"HasGemsOverride\""); } catch (const std::invalid_argument&) { refused = true; }
    CHECK(refused && store.GemsOverride == 0);
    store.ResetAll();
    CHECK(!store.GemsOverride && store.CategoryChanceModifiers.empty());
}

TEST("a developer's slow motion holds from the start of a run, until one without it") {
    auto* time = (new GameObject("time"))->AddComponent<TimeManager>();
    DebugConfigSO config;
    config.UseDebugSlowMo = config.AddCoins = true;
    config.DebugSlowMoScale = 0;
    DebugManager debug(&config);
    debug.ApplyTime();
    CHECK_NEAR(time->TimeScale(), 0.01, 1e-6);
    config.UseDebugSlowMo = false;
    debug.ApplyTime();
    CHECK_EQUAL(time->TimeScale(), 1);
    debug.ResetFlags();
    CHECK(!config.AddCoins && config.ShowPetIsGroundedIndicator);
}

TEST("taps in a corner open a tool: soon after each other, whatever is tapped elsewhere meanwhile") {
    CornerTaps taps(Align::TopRight);
    auto tap = [&](Vec2 at, double pause) {
        Wait(pause);
        Input::FeedTouch(0, at, true);
        Frames(1);
        Input::FeedTouch(0, at, false);
        Frames(1);
        return taps.Done(0.1f, 3, 1.5f);
    };
    const Vec2 corner{1900, 1060}, border{1728, 1060}, elsewhere{100, 1060};
    CHECK(!tap(corner, 2) && !tap(corner, 1) && !tap(border, 0) && !tap(elsewhere, 0) && tap(corner, 0.3));
    CHECK(!tap(corner, 0) && !tap(corner, 0) && !tap(corner, 1.6) && !tap(corner, 0) && tap(corner, 0));
}
