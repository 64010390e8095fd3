// What developers change while the game runs.
#include "engine/base/format.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/scene/object.h"
#include "engine/skeleton/player.h"
#include "engine/ui/text.h"
#include "game/core/DebugModifier.h"
#include "game/core/Logger.h"
#include "game/core/TimeManager.h"
#include "game/debug/CornerTaps.h"
#include "game/debug/DifficultyRhythmDebugOverlay.h"
#include "game/debug/LevelSegmentSelectionTracker.h"
#include "game/debug/SegmentSandbox.h"
#include "game/debug/SpineBoneRotationDebugger.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSegmentGizmoSettings.h"
#include "game/level/LevelSequencesSO.h"
#include "game/level/SpawnPointSO.h"
#include "game/run/DebugConfigSO.h"
#include "tests/game/setup.h"
#include "tests/log.h"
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
    CHECK_EQUAL(store.MoveSpeedOverride, 0.f);
    CHECK_EQUAL(store.GodModeOverride, true);
    CHECK_EQUAL(store.LivesOverride, 3);
    CHECK_EQUAL(store.CategoryChanceModifiers.at("Coins"), 0);
    CHECK(!store.JumpHeightOverride);
    CHECK(!store.CoinsOverride);
    CHECK(!store.DashDistanceOverride);
    CHECK_EQUAL(store.CollapseEnabledOverride, false);

    store.FromJson(R"({"CategoryChanceModifiers":[{"category":"Coins","value":1},{"category":"Coins","value":0.5}],"HasGemsOverride":true,"GemsOverride":"many"})");
    CHECK_EQUAL(store.CategoryChanceModifiers.at("Coins"), 0.5f);
    CHECK_EQUAL(store.GemsOverride, 0);
    CHECK(!store.LivesOverride);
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
    CHECK(!tap(corner, 2));
    CHECK(!tap(corner, 1));
    CHECK(!tap(border, 0));
    CHECK(!tap(elsewhere, 0));
    CHECK(tap(corner, 0.3));
    CHECK(!tap(corner, 0));
    CHECK(!tap(corner, 0));
    CHECK(!tap(corner, 1.6));
    CHECK(!tap(corner, 0));
    CHECK(tap(corner, 0));
}

namespace {
// The objects and assets of one test, and its log.
struct DebugBench {
    DebugBench() {
        [[maybe_unused]] static const bool loaded = (Assets::LoadText(R"(
            debug-test-tag: SegmentTagSO {}
            debug-test-piece { LevelSegment { startPoint: [-2 1]  endPoint: [8 3]  segmentTag: debug-test-tag  cannotFollowTags: [debug-test-tag] } }
            debug-test-flat { LevelSegment { startPoint: [0 0]  endPoint: [10 0] } }
            debug-test-steps: SegmentSequenceSO { items: [[debug-test-piece] [none] [debug-test-piece] [debug-test-flat]] }
            debug-test-level: LevelConfigSO { sequences: LevelSequencesSO { startupSequences: [debug-test-steps] } }
            debug-test-arm: SkeletonData { bones { body { arm { angle: 10  gun { at: [5 0] } } } }  animations { aim { arm { angle: 5 } } } }
        )", "debug-test.txt"), true);
        Logger::CurrentLevel = Logger::LogLevel::Info;
    }
    ~DebugBench() { Logger::CurrentLevel = Logger::LogLevel::Error; }
    LogCatcher log;
    static int Count(std::string_view what) {
        int count = 0;
        for (size_t at = 0; (at = LogCatcher::said.find(what, at)) != std::string::npos; at++) count++;
        return count;
    }
};

void PressKey(const char* key) {
    Input::FeedKey(key, true);
    Frames(1);
    Input::FeedKey(key, false);
    Frames(1);
}

const std::string& OverlayText(const DifficultyRhythmDebugOverlay& overlay) { return overlay.GetComponentInChildren<Text>(true)->text; }
}

TEST("the overlay shows what is there, and is updated four times a second") {
    LogCatcher log("DifficultySettingsSO is not assigned");
    auto* overlay = (new GameObject("overlay"))->AddComponent<DifficultyRhythmDebugOverlay>();
    CHECK(!overlay->IsVisible());
    overlay->Toggle();
    CHECK_EQUAL(OverlayText(*overlay), "<b><color=#FFEB4CFF>DIFFICULTY / RHYTHM</color></b>\nDifficultyManager: n/a\n\nRhythm: n/a\n\nGenerator: n/a");

    auto* dm = (new GameObject("difficulty"))->AddComponent<GameDifficultyManager>();
    DifficultyProfileSO profile;
    profile.name = "steep";
    profile.min = 2;
    dm->ApplyProfile(&profile);
    CHECK(SecondsUntil([&] { return OverlayText(*overlay).find("steep") != std::string::npos; }) <= 0.25f);
    CHECK(OverlayText(*overlay).find("[█████████░░░░░] 2.00/3.00</color>") != std::string::npos);
    overlay->showProfileSection = overlay->showRhythmSection = overlay->showLevelSection = false;
    overlay->ToggleDetailMode();
    CHECK(OverlayText(*overlay).ends_with("</b>\nNo sections enabled."));
}

TEST("the sandbox joins segments end to start, reports forbidden sequences, and shows one after another") {
    DebugBench bench;
    auto* sandbox = new GameObject("sandbox");
    sandbox->SetPosition({100, 50});
    auto* s = sandbox->AddComponent<SegmentSandbox>();
    s->spawnMode = SpawnMode::Sequence;
    s->sequenceSO = Assets::Find<SegmentSequenceSO>("debug-test-steps");
    Frames(1);
    auto starts = [&] {
        std::string text;
        ForEachInChildren<LevelSegment>(*sandbox, [&](auto& segment) { text += Format("{0:F0},{1:F0} ", segment.GetStartPosition().x, segment.GetStartPosition().y); });
        return text;
    };
    CHECK_EQUAL(starts(), "100,50 110,52 120,54 ");
    CHECK_EQUAL(bench.Count("item [1] has no prefab"), 1);
    CHECK_EQUAL(bench.Count("CANNOT follow"), 1);
    CHECK_EQUAL(bench.Count("3/4 segments spawned"), 1);

    auto look = [] { return RoundHalfEven(Camera::Main()->gameObject->Position().x); };
    std::string seen;
    for (const char* key : {"N", "N", "N", "N", "P", "P", "P"}) { PressKey(key); seen += std::to_string(look()) + " "; }
    CHECK_EQUAL(seen, "105 115 125 125 115 105 105 ");
    for (auto [zoomSpeed, size] : {std::pair{5.f, 2.f}, {-5.f, 50.f}}) {
        s->zoomSpeed = zoomSpeed;
        for (int i = 0; i < 80; i++) { Input::FeedWheel({0, 1}); Frames(1); }
        CHECK_EQUAL(Camera::Main()->orthographicSize, size);
    }
    s->spawnMode = SpawnMode::SinglePrefab;
    s->segmentPrefab = Assets::Find<Template>("debug-test-flat");
    s->enableCameraPan = false;
    PressKey("R");
    CHECK_EQUAL(starts(), "100,50 110,52 120,54 ");
    s->enableCameraPan = true;
    PressKey("R");
    CHECK_EQUAL(starts(), "100,50 ");
}

TEST("colours for the making of segments: by category, or by a tag written exactly so") {
    LevelSegmentGizmoSettings settings;
    const Color yellow{1, 0.92156863f, 0.015686275f, 1};
    CHECK(settings.GetSpawnPointColor("Coins") == yellow);
    CHECK(settings.GetSpawnPointColor("coins") == settings.defaultSpawnPointColor && settings.GetSpawnPointColor("") == settings.defaultSpawnPointColor);
    SpawnCategorySO category;
    category.gizmoColor = {1, 0, 1, 1};
    CHECK(settings.GetSpawnPointColor(&category) == category.gizmoColor);

    using Tracker = LevelSegmentSelectionTracker;
    auto *one = new GameObject("one"), *other = new GameObject("other");
    Tracker::SetSelection(SelectionType::Platform, one, 2);
    CHECK(Tracker::IsPlatformSelected(one, 2));
    CHECK(!Tracker::IsPlatformSelected(other, 2));
    CHECK(!Tracker::IsSpawnPointSelected(one, 2));
    CHECK(Tracker::GetHighlightedPlatformIndex(one) == 2 && Tracker::GetHighlightedSpawnPointIndex(one) == -1);
    Tracker::ClearSelection();
    CHECK_EQUAL(Tracker::GetHighlightedPlatformIndex(one), -1);
}

TEST("a bone is turned by hand, on a mirrored object the other way") {
    DebugBench bench;
    auto* figure = new GameObject("figure");
    auto* skeleton = figure->AddComponent<SkeletonRenderer>();
    skeleton->data = Assets::Find<SkeletonData>("debug-test-arm");
    skeleton->Rebuild();
    auto* turner = figure->AddComponent<SpineBoneRotationDebugger>();
    auto angle = [&](const char* bone) { return skeleton->skeleton.FindBone(bone)->angle; };
    Wait(0.5);
    CHECK_NEAR(angle("gun"), 90, 1e-3);
    figure->SetLocalScale({-1, 1, 1});
    Wait(0.25);
    CHECK_NEAR(angle("gun"), 45, 1e-3);

    turner->SetEnabled(false);
    turner->parentDepth = 1;
    turner->rotationMode = RotationMode::Absolute;
    turner->absoluteRotationDeg = 30;
    turner->SetEnabled(true);
    skeleton->state.Play(0, "aim", true);
    Frames(2);
    CHECK_NEAR(angle("arm"), -30, 1e-3);
    skeleton->Rebuild();                                  // its bones are new
    turner->absoluteRotationDeg = 20;
    Frames(1);
    CHECK_NEAR(angle("arm"), -20, 1e-3);

    turner->SetEnabled(false);
    turner->parentDepth = 9;
    turner->SetEnabled(true);
    CHECK_EQUAL(bench.Count("target bone 'body' (parentDepth=9, parent=<none>"), 1);
    turner->SetEnabled(false);
    turner->boneName = "tail";
    turner->SetEnabled(true);
    Frames(3);
    CHECK_EQUAL(bench.Count("could not find bone 'tail'"), 1);
}
