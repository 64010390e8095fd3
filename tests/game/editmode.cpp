// What players place in the level: what it costs, where it is put, and that touches do nothing else meanwhile.
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "game/camera/CameraManager.h"
#include "game/core/EventBus.h"
#include "game/core/TimeManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/editmode/EditModeManager.h"
#include "game/player/PlayerController.h"
#include "game/player/PlayerInputHandler.h"
#include "game/run/GameplayManager.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
// A run without a road, so that things are placed exactly where the finger draws them.
struct Edited {
    PlaceableInventory owned;
    GameplayManager* run;
    EditModeManager* mode;
    Camera* camera;

    Edited() {
        UseGameAssets();
        PlaceableInventory::OfPlayer = &owned;
        owned.Add("bridge", 4);
        (new GameObject("time"))->AddComponent<TimeManager>();
        run = (new GameObject("run"))->AddComponent<GameplayManager>();
        run->State = GameplayState::Playing;
        camera = Instantiate(Assets::Find<Template>("camera-manager"))->GetComponent<CameraManager>()->GameplayCam();
        [[maybe_unused]] static bool once = (Assets::LoadText("edited { EditModeManager { settings: edit-mode } }", "edited"), true);
        mode = Instantiate(Assets::Find<Template>("edited"))->GetComponent<EditModeManager>();
        mode->SetSelectedPlacementId("bridge");
        mode->EnterEditMode();
        Wait(0.5);                                        // the camera has gone back
    }
    ~Edited() { World::Clear(); }

    void Touch(Vec2 place, bool pressed, int finger = 0) {
        Input::FeedTouch(finger, camera->WorldToScreen(place).xy(), pressed);
        Frames(2);
    }
    GameObject* Draw(Vec2 from, Vec2 to) {                // the placed object, if any
        Touch(from, true);
        Touch(to, true);
        Touch(to, false);
        return FindObject("PlacedPlatform");
    }
    int Left() { return owned.GetCount("bridge"); }
};
}

TEST("a bridge costs a unit for each stretch that is begun") {
    UseGameAssets();
    auto* settings = Assets::Create<EditModeSettings>("defaults");
    struct Case { float length; int least, most, cost; };
    for (auto& c : {Case{0.5f, 1, 0, 1}, {2, 1, 0, 1}, {2.000001f, 1, 0, 1}, {2.1f, 1, 0, 2}, {50, 1, 0, 25}, {2, 3, 0, 3}, {50, 1, 4, 4}}) {
        settings->minPlaceableCost = c.least;
        settings->maxPlaceableCost = c.most;
        CHECK_EQUAL(settings->CalculatePlaceableCost(c.length), c.cost);
    }
    settings->unitsPerPlaceable = 0;
    CHECK_EQUAL(settings->CalculatePlaceableCost(50), 1);
}

TEST("a bridge stands as it was drawn, forwards or backwards, and carries on its upper side") {
    for (bool backwards : {false, true}) {
        Edited e;
        Vec2 left{4, 3}, right{9, 3};
        GameObject* bridge = backwards ? e.Draw(right, left) : e.Draw(left, right);
        CHECK(bridge);
        if (!bridge) continue;
        CHECK_NEAR(bridge->Position().x, 6.5f, 0.01f);
        CHECK_EQUAL(e.Left(), 2);
        CHECK(!e.mode->IsActive());
        CHECK_EQUAL(e.mode->Credits().PlacedThisRun(), 1);
        e.run->Events.RaiseGameStarted();
        CHECK_EQUAL(e.mode->Credits().PlacedThisRun(), 0);
        for (float x : {4.1f, 8.9f}) {
            auto hit = Raycast({x, 5}, {0, -1}, 5, LayerMask{"Platform"});
            CHECK(hit && std::abs(hit->point.y - 3) < 0.01f);
        }
        CHECK(!Raycast({9.2f, 5}, {0, -1}, 5, LayerMask{"Platform"}));
    }
}

TEST("a placement that the player can't afford, or that has no room, is refused and costs nothing") {
    Edited e;
    CHECK(!e.Draw({0, 3}, {14, 3}));
    auto* wall = new GameObject("wall");
    wall->layer = LayerIndex("Ground");
    wall->AddComponent<BoxCollider>();
    wall->SetPosition({6, 3.5f});
    CHECK(!e.Draw({4, 3}, {8, 3}));
    CHECK(e.mode->IsActive());
    CHECK_EQUAL(e.Left(), 4);
    CHECK(e.Draw({4, 6}, {8, 6}));
}

TEST("time waits for the player only as long as he edits, and not for a pause") {
    Edited e;
    auto& time = *TimeManager::Instance;
    CHECK_NEAR(Time::timeScale, e.mode->Settings().editModeTimeScale, 0.001f);
    time.PauseGame();
    Wait(20);
    CHECK(e.mode->IsActive());
    CHECK_EQUAL(e.Left(), 4);
    time.ResumeGame();
    Wait(e.mode->Settings().editTimeoutDuration);
    CHECK(!e.mode->IsActive());
    CHECK_EQUAL(e.Left(), 3);
    Wait(0.5);
    CHECK_EQUAL(Time::timeScale, 1);
}

TEST("a finger that draws makes no gestures, nor does one that is still down when the time is up") {
    Edited e;
    CHECK(e.run->IsEdited);
    e.Touch({4, 3}, true);
    Wait(e.mode->Settings().editTimeoutDuration + 1);
    CHECK(!e.mode->IsActive());
    CHECK(e.run->IsEdited);
    Input::FeedTouch(0, {}, false);
    Frames(1);
    CHECK(e.run->IsEdited);                               // in this frame, the finger's gesture is heard
    Frames(1);
    CHECK(!e.run->IsEdited);
}

TEST("a platform with a plain picture, or none, is as long as it was drawn") {
    Edited e;
    Assets::LoadText("test-plank { TilePlatform  BoxCollider { size: [4 0.3] } }  test-planks: PlaceableCatalogSO { items: [{ itemId: bridge  prefab: test-plank }] }", "planks.txt");
    e.mode->Credits().SetCatalog(Assets::Find<PlaceableCatalogSO>("test-planks"));
    e.mode->SetSelectedPlacementId("bridge");
    GameObject* plank = e.Draw({4, 3}, {9, 3});
    CHECK_NEAR(plank ? plank->GetComponent<BoxCollider>()->size.x : 0, 5, 0.01);
}

TEST("a thumb that rests on the road hinders no other finger, in the edit mode and afterwards") {
    for (bool restsFirst : {true, false}) {
        Edited e;
        if (restsFirst) e.Touch({2, 5}, true, 1);
        e.Touch({4, 3}, true);
        e.Touch({9, 3}, true);
        if (!restsFirst) e.Touch({2, 5}, true, 1);
        CHECK(e.mode->IsActive());
        e.Touch({9, 3}, false);
        GameObject* bridge = FindObject("PlacedPlatform");
        CHECK(bridge && std::abs(bridge->Position().x - 6.5f) < 0.01f);
        CHECK(!e.mode->IsActive());
        Wait(0.3);
        CHECK(!e.run->IsEdited);
        e.Touch({2, 5}, false, 1);
    }
}

TEST("after a placement, swipes are ignored for 0.2 seconds, even if the finger is down again") {
    Edited e;
    CHECK(e.Draw({4, 3}, {9, 3}));
    e.Touch({4, 3}, true);
    Wait(0.1);
    CHECK(e.run->IsEdited);
    Wait(0.1);
    CHECK(!e.run->IsEdited);
    e.Touch({4, 3}, false);
}

TEST("the edit mode ends at once when the wall catches the player, and costs nothing") {
    Edited e;
    e.run->lives.HandleCollapseCaught();
    Frames(1);
    CHECK(!e.mode->IsActive());
    e.mode->EnterEditMode();
    CHECK(!e.mode->IsActive());
    CHECK_EQUAL(e.Left(), 4);
}

TEST("the edit mode ends with the run, and doesn't begin during a pause or without anything to place") {
    Edited e;
    e.run->State = GameplayState::GameOver;
    Frames(1);
    CHECK(!e.mode->IsActive());
    e.run->State = GameplayState::Playing;
    TimeManager::Instance->PauseGame();
    e.mode->EnterEditMode();
    CHECK(!e.mode->IsActive());
    TimeManager::Instance->ResumeGame();
    e.owned.Set("bridge", 0);
    e.mode->EnterEditMode();
    CHECK(!e.mode->IsActive());
}
