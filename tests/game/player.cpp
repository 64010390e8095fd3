// The character on real colliders: how it jumps, slides, dashes, falls, and what can hurt it.
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "engine/input/input.h"
#include "engine/scene/world.h"
#include "engine/skeleton/player.h"
#include "engine/skeleton/still.h"
#include "game/camera/CameraManager.h"
#include "game/core/EventBus.h"
#include "game/core/IGroundListener.h"
#include "game/core/PoolManager.h"
#include "game/core/TimeManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/level/ScrollService.h"
#include "game/player/DashVfxHandler.h"
#include "game/player/DissolveHandler.h"
#include "game/player/IMagnetizable.h"
#include "game/player/PlayerController.h"
#include "game/player/PlayerInputHandler.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "tests/game/track.h"
#include "tests/test.h"

TEST("a jump is 2.6 units high and takes three quarters of a second") {
    Track t;
    t.Ground(-10, 10);
    Frames(5);
    CHECK(t.Grounded());
    t.Swipe<SwipeUpEvent>();
    float wait = SecondsUntil([&] { return !t.Grounded(); }), highest = 0;
    CHECK_NEAR(wait, Frame, 1e-4);
    float time = SecondsUntil([&] { highest = std::max(highest, t.FeetY()); return t.Grounded(); });
    CHECK_NEAR(highest, 2.6, 0.15);
    CHECK_NEAR(time, 0.75, 0.05);
    Frames(2);
    CHECK_NEAR(t.FeetY(), 0, 1e-4);
    CHECK_EQUAL(t.told, "land jump land ");
}

TEST("a player without physics and a view of his own runs and jumps as well, and is seen") {
    Track t;
    t.Ground(-10, 10);
    Destroy(t.player->gameObject);
    Assets::LoadText("plain-view {}  plain-player: player { PlayerController { physicsConfig: none  characterView: plain-view  characterCollider: @plain-player } }",
                     "plain.txt");
    t.player = Instantiate(Assets::Find<Template>("plain-player"), {0, FeetToBody})->GetComponent<PlayerController>();
    Frames(5);
    CHECK(t.player->GetComponentInChildren<SkeletonRenderer>());
    CHECK(t.Grounded());
    t.Swipe<SwipeUpEvent>();
    CHECK(Happens([&] { return t.FeetY() > 2; }, 1));
    CHECK(Happens([&] { return t.Grounded(); }, 1));
}

TEST("a late jump and an early one still count") {
    Track t;
    GameObject* ledge = t.Ground(-10, 10);
    t.Ground(-10, 10, -6);
    Frames(5);
    t.told.clear();
    ledge->SetActive(false);                              // it has run over the edge
    SecondsUntil([&] { return !t.Grounded(); });
    Frames(4);
    t.Swipe<SwipeUpEvent>();                              // within the coyote time
    Frames(2);
    CHECK_EQUAL(t.told, "jump ");                         // from the ground: the one in the air is still left
    Frames(10);
    t.Swipe<SwipeUpEvent>();
    Frames(2);
    t.Swipe<SwipeUpEvent>();                              // there is no third
    SecondsUntil([&] { return t.FeetY() < -4.5f; });
    t.told.clear();
    t.Swipe<SwipeUpEvent>();                              // just before it lands
    CHECK(!t.Grounded());
    Frames(15);
    CHECK_EQUAL(t.told, "land jump ");
}

TEST("a slide is low for half a second; in the air a swipe down drops fast, once") {
    Track t;
    t.Ground(-10, 10);
    Frames(5);
    auto& body = *t.player->GetComponent<CapsuleCollider>();
    float standing = body.WorldBounds().max.y;
    t.told.clear();
    t.Swipe<SwipeDownEvent>();
    Frames(1);
    CHECK_NEAR(standing, 1.6, 0.01);
    CHECK_NEAR(body.WorldBounds().max.y, 0.8, 0.01);
    CHECK_NEAR(body.WorldBounds().min.y, 0, 0.01);
    float time = SecondsUntil([&] { return t.player->State() == PlayerState::Running; });
    CHECK_NEAR(time, 0.5, 0.04);
    CHECK_NEAR(body.WorldBounds().max.y, standing, 0.01);
    CHECK(t.player->GetComponentInChildren<SkeletonRenderer>()->WorldBounds().max.y > 1.5f);   // the picture isn't late

    t.Swipe<SwipeUpEvent>();
    Frames(18);
    t.Swipe<SwipeDownEvent>();
    t.Swipe<SwipeDownEvent>();
    CHECK(t.player->IsDownDashing());
    CHECK(SecondsUntil([&] { return t.Grounded(); }) < 0.12f);
    CHECK_EQUAL(t.told, "slide up jump drop land ");

    float& duration = t.player->PhysicsConfigAsset()->slideDuration;
    const float usual = std::exchange(duration, 0.f);
    t.told.clear();
    t.Swipe<SwipeDownEvent>();
    Frames(2);
    CHECK_EQUAL(t.told, "slide up ");
    duration = usual;
}

TEST("a dash goes a little ahead, keeps its height, and the character comes back") {
    Track t;
    t.Ground(-10, 10);
    Frames(5);
    t.Swipe<SwipeUpEvent>();
    Frames(12);
    float height = t.FeetY();
    t.Swipe<SwipeRightEvent>();
    Frames(15);
    CHECK(t.player->IsDashing());
    CHECK_NEAR(t.FeetY(), height, 0.35);                  // the step that was under way when it began
    t.Swipe<SwipeRightEvent>();                           // not again while it cools down
    Frames(10);
    CHECK(!t.player->IsDashing());
    CHECK_NEAR(t.X(), 0.6, 0.01);
    Frames(180);
    CHECK_NEAR(t.X(), 0, 0.03);
    CHECK_EQUAL(t.told, "land jump dash dashed land ");

    // In a mirrored world ahead is to the left.
    GameplayModifierSO mirror;
    mirror.type = GameplayModifierType::MirrorMode;
    (new GameObject("modifiers"))->AddComponent<GameplayModifierManager>()->Add(&mirror);
    t.Swipe<SwipeRightEvent>();
    CHECK(!t.player->IsDashing());
    t.Swipe<SwipeLeftEvent>();
    CHECK(t.player->IsDashing());
}

TEST("a dash moves the camera back for its time, unless something else moves it farther") {
    constexpr float Rest = -10, Far = -14;                // Far: as before the gate
    struct Case { float before; bool movedMeanwhile; float after; };
    for (auto& c : std::initializer_list<Case>{{Rest, false, Rest}, {Far, false, Far}, {Rest, true, Far}}) {
        Track t;
        auto* camera = (new GameObject("cameras"))->AddComponent<CameraManager>();
        camera->SetZoomImmediate(c.before);
        t.Ground(-10, 10);
        Frames(5);
        t.Swipe<SwipeRightEvent>();
        CHECK(t.player->IsDashing());
        CHECK(camera->SegmentZoom().TargetZ() < Rest);
        if (c.movedMeanwhile) camera->SetZoomImmediate(Far);
        Frames(30);
        CHECK(!t.player->IsDashing());
        CHECK_EQUAL(camera->SegmentZoom().TargetZ(), c.after);
    }
}

namespace {
struct Conveyor : Component {
    static constexpr float Speed = 12;
    double way = 0.01;
    void Update() override { way += Speed * Time::deltaTime; gameObject->SetLocalPosition(-way, 0, 0); }
};
COMPONENT(Conveyor)
}

TEST("feet stay on slopes and over seams at full speed, as they are drawn, however frames and physics steps fall together") {
    for (double phase : {0., 0.004, 0.008, 0.012, 0.016}) {
        Track t;
        auto* world = (new GameObject("world"))->AddComponent<Conveyor>();
        world->gameObject->AddComponent<ScrollService>()->Initialize(Conveyor::Speed);   // the feet feel farther the faster it goes
        auto* hills = new GameObject("hills", world->gameObject);
        hills->layer = LayerIndex("Ground");
        std::vector<Vec2> line{{-5, 0}, {4, 0}, {10, 2.8f}, {14, 2.8f}, {20, 0}, {60, 0}};   // up and down by 25 degrees
        auto& pieces = hills->AddComponent<PolygonCollider>()->paths;
        for (size_t i = 1; i < line.size(); i++) pieces.push_back({line[i - 1], line[i], {line[i].x, -9}, {line[i - 1].x, -9}});
        RunFrame(phase);
        Frames(5);
        t.told.clear();
        for (int i = 0; i < 150; i++) {
            Frames(1);
            CHECK(t.Grounded());
            float x = float(world->way), fromCorner = Infinity, height = 0;
            for (size_t k = 1; k < line.size(); k++) {
                if (x >= line[k - 1].x) height = Lerp(line[k - 1].y, line[k].y, (x - line[k - 1].x) / (line[k].x - line[k - 1].x));
                fromCorner = std::min(fromCorner, std::abs(x - line[k].x));
            }
            CHECK_NEAR(t.player->gameObject->Position().y - FeetToBody, height, fromCorner < 0.7f ? 0.2f : 0.002f);
        }
        CHECK_EQUAL(t.told, "");
    }
}

TEST("a jump that ends a little short lifts the character at once, and its picture climbs") {
    Track t(1.3f);
    auto* world = (new GameObject("world"))->AddComponent<Conveyor>();
    t.Ground(2.4f, 60, 1)->SetParent(world->gameObject);
    GameObject* picture = t.player->gameObject->FindChild("viewContainer");
    float feet = t.FeetY(), drawn = picture->Position().y, lift = 0, climb = 0;
    for (int i = 0; i < 60; i++) {
        Frames(1);
        lift = std::max(lift, t.FeetY() - std::exchange(feet, t.FeetY()));
        climb = std::max(climb, picture->Position().y - std::exchange(drawn, picture->Position().y));
    }
    CHECK(lift > 0.4f);
    CHECK(climb < 0.7f * lift);
    CHECK_NEAR(drawn, 1, 0.01);
}

TEST("who runs out of a level in the middle of a jump is on the ground at once, and his picture comes down, unless it was hidden") {
    for (bool hidden : {false, true}) {
        Track t;
        t.Ground(-9, 99);
        t.Swipe<SwipeUpEvent>();
        Frames(20);
        GameObject* picture = t.player->gameObject->FindChild("viewContainer");
        const float jumped = picture->Position().y;
        t.player->SetEnabled(!hidden);
        CHECK(t.player->TryPrepareRunOutGrounding({0, jumped}, 9, 0));
        if (!hidden) CHECK_NEAR(picture->Position().y, jumped, 0.1);   // already, or what hangs from it would be thrown up
        t.player->SetEnabled(true);
        t.player->StartRunOut(50, 8);
        Frames(3);
        CHECK_NEAR(t.FeetY(), 0, 0.03);
        CHECK(hidden ? picture->Position().y < 0.1f : picture->Position().y > jumped / 4);
        Frames(30);
        CHECK_NEAR(picture->Position().y, 0, 0.01);
    }
}

TEST("a player who comes too low over a hole climbs its far edge, also in a dash, or falls when it is too high") {
    for (float depth : {0.5f, 1.9f, 2.2f}) {
        for (bool dashes : {false, true}) {
            Track t(-depth);
            Frames(1);
            if (dashes) t.Swipe<SwipeRightEvent>();
            auto edge = t.Ground(-5, 5)->GetComponent<BoxCollider>();
            edge->size.y = 20;
            edge->offset.y = -9;
            Frames(8);
            CHECK(t.player->IsDashing() == dashes);
            CHECK_EQUAL(t.Grounded(), depth < 2);
            if (depth < 2) CHECK_NEAR(t.FeetY(), 0, 1e-3);
        }
    }
}

TEST("a fast fall doesn't pass through a thin floor, and a hole is fallen into") {
    Track t(12);
    auto* line = new GameObject("line");
    line->layer = LayerIndex("Platform");
    line->AddComponent<EdgeCollider>()->points = {{-2, 0}, {2, 0}};
    t.Swipe<SwipeDownEvent>();
    Frames(60);
    CHECK_NEAR(t.FeetY(), 0, 1e-3);
    line->SetPosition({-5, 0});
    Frames(60);
    CHECK(t.FeetY() < -5);
}

TEST("a fast fall lands on the edge of a deck above which it was seen") {
    int landings = 0;
    for (double frame : {1 / 60., 1 / 30., 1 / 20.}) for (float edge = 1.5f; edge < 3; edge += 0.05f) {
        Track t(6);
        auto* world = (new GameObject("world"))->AddComponent<Conveyor>();
        world->gameObject->AddComponent<ScrollService>()->Initialize(Conveyor::Speed);
        BoxCollider* deck = Track::Deck(edge, 30, 0);
        deck->gameObject->SetParent(world->gameObject);
        t.Swipe<SwipeDownEvent>();
        bool wasAbove = false;
        for (double time = 0; time < 0.5; time += frame) {
            RunFrame(frame);
            wasAbove |= deck->WorldBounds().min.x <= 0 && t.player->gameObject->Position().y >= FeetToBody;
        }
        landings += wasAbove;
        if (wasAbove) CHECK_NEAR(t.FeetY(), 0, 1e-3);
    }
    CHECK(landings > 5);

    Track t(6);                                           // where the road stands still, nothing arrives
    auto* scroll = (new GameObject("world"))->AddComponent<ScrollService>();
    scroll->Initialize(Conveyor::Speed);
    scroll->Pause();
    Track::Deck(0.1f, 30, 0);
    Frames(90);
    CHECK(t.FeetY() < -5);
}

namespace {
struct Lift : Component {
    float speed = 0;
    void Update() override { gameObject->SetLocalPosition(gameObject->LocalPosition() + Vec3{0, speed * Time::deltaTime}); }
};
COMPONENT(Lift)

struct Bouncer : Component, IGroundListener {
    std::string* told = nullptr;
    Vec2 force;
    void OnPlayerLanded(IPlayerController& player) override {
        *told += gameObject->name + " ";
        if (!(force == Vec2{})) player.Throw(force);
    }
};
COMPONENT(Bouncer)
}

TEST("a player jumps up through a one-way deck and lands on it, but isn't pulled onto one out of reach") {
    struct { float top, landsAt; } cases[] = {{1.5f, 1.5f}, {2.8f, 0}};
    for (auto& c : cases) {
        Track t;
        t.Ground(-10, 10);
        Track::Deck(-10, 10, c.top);
        Frames(5);
        CHECK_NEAR(t.FeetY(), 0, 1e-4);
        t.Swipe<SwipeUpEvent>();
        Frames(3);
        SecondsUntil([&] { return t.Grounded(); });
        Frames(2);
        CHECK_NEAR(t.FeetY(), c.landsAt, 1e-3);
        CHECK_EQUAL(t.told, "land jump land ");
    }
}

TEST("a lift carries up and down whoever stands on it") {
    for (float speed : {4.f, -4.f, -12.f}) {
        Track t(2);
        auto* lift = Track::Deck(-5, 5, 2)->gameObject->AddComponent<Lift>();
        Frames(5);
        t.told.clear();
        lift->speed = speed;
        for (int i = 0; i < 40; i++) {
            Frames(1);
            CHECK_NEAR(t.player->gameObject->Position().y - FeetToBody, lift->gameObject->Position().y + 1, 0.001 + std::abs(speed) * Frame);
        }
        CHECK_EQUAL(t.told, "");
    }
}

TEST("a lift picks up a player who dashes through the air above it") {
    Track t(2);
    auto* lift = Track::Deck(-20, 20, 0)->gameObject->AddComponent<Lift>();
    t.Swipe<SwipeRightEvent>();
    lift->speed = 10;
    Frames(40);
    CHECK(t.Grounded());
    CHECK_NEAR(t.player->gameObject->Position().y - FeetToBody, lift->gameObject->Position().y + 1, 0.01);
}

TEST("a platform without sides never pulls up a player who runs into its edge") {
    for (float height : {0.15f, 0.3f, 0.45f, 1.f}) {
        Track t;
        t.Ground(-60, 60);
        auto* world = (new GameObject("world"))->AddComponent<Conveyor>();
        Track::Deck(4, 30, height)->gameObject->SetParent(world->gameObject);
        for (int i = 0; i < 90; i++) { Frames(1); CHECK_NEAR(t.FeetY(), 0, 1e-3); }
    }
}

TEST("a steep bridge carries the player up at full speed") {
    constexpr float Length = 6;
    for (float angle : {40.f, 50.f, 60.f}) {
        Track t;
        t.Ground(-60, 60);
        auto* world = (new GameObject("world"))->AddComponent<Conveyor>();
        world->gameObject->AddComponent<ScrollService>()->Initialize(Conveyor::Speed);
        GameObject* bridge = Track::Deck(-Length / 2, Length / 2, 1)->gameObject;   // the middle of its upper edge is 1 above its origin
        bridge->SetParent(world->gameObject);
        bridge->SetRotation(Quat::Angle(angle));
        bridge->SetPosition(Vec3{4, 0} - bridge->ToWorld({-Length / 2, 1}) + bridge->Position());
        float highest = 0;
        for (int i = 0; i < 60; i++) { Frames(1); highest = std::max(highest, t.FeetY()); }
        CHECK_NEAR(highest, Length * std::sin(angle * DegToRad), 0.5f);
    }
}

TEST("a steep bridge that begins overhead doesn't pull up a runner below it") {
    for (double frame : {1 / 60., 1 / 30., 1 / 20.}) {
        Track t;
        t.Ground(-60, 60);
        auto* world = (new GameObject("world"))->AddComponent<Conveyor>();
        world->gameObject->AddComponent<ScrollService>()->Initialize(Conveyor::Speed);
        GameObject* bridge = Track::Deck(-3, 3, 1)->gameObject;
        bridge->SetParent(world->gameObject);
        bridge->SetRotation(Quat::Angle(60));
        bridge->SetPosition(Vec3{4, 0.65f} - bridge->ToWorld({-3, 1}) + bridge->Position());
        for (double time = 0; time < 1; time += frame) {
            RunFrame(frame);
            CHECK_NEAR(t.FeetY(), 0, 1e-3);
        }
    }
}

TEST("ground gets a call when a player lands or runs onto it, and may throw them up or along the road") {
    Track t(0.5f);
    std::string heard;
    auto add = [&](GameObject* ground, const char* name) {
        ground->name = name;
        auto* bouncer = ground->AddComponent<Bouncer>();
        bouncer->told = &heard;
        return bouncer;
    };
    auto* world = (new GameObject("world"))->AddComponent<Conveyor>();
    world->gameObject->AddComponent<ScrollService>()->Initialize(Conveyor::Speed);
    add(t.Ground(-10, 2), "first")->gameObject->SetParent(world->gameObject);
    Bouncer* second = add(t.Ground(2, 60), "second");
    second->gameObject->SetParent(world->gameObject);
    second->force = {10, 20};
    t.run->PlayerTargetX = 0;
    Frames(20);
    CHECK_EQUAL(heard, "first second ");
    CHECK(!t.Grounded());
    CHECK(t.player->VelocityY() > 10);
    CHECK(t.player->State() == PlayerState::Jumping);
    CHECK(t.X() > 0.2f);
    second->force = {};
    SecondsUntil([&] { return t.Grounded(); });
    CHECK_EQUAL(heard, "first second second ");
}

TEST("a bubble protects for all of its time, whatever else protects meanwhile") {
    Track t;
    t.Ground(-10, 10);
    Frames(5);
    t.player->Protect(3);
    t.player->SetInvincible(0.5f);
    CHECK_NEAR(SecondsUntil([&] { return !t.player->IsInvincible(); }), 3, 0.1);
}

TEST("a life lost protects for a while; god mode protects while it is on") {
    Track t;
    t.Ground(-10, 10);
    auto* profile = (new GameObject("profile"))->AddComponent<PlayerManager>();
    Frames(5);
    int hits = 0;
    auto token = t.run->Events.OnLifeLost.Listen([&] { hits++; });
    t.player->OnHit("laser");
    t.player->OnHit("laser");
    CHECK_EQUAL(hits, 1);
    CHECK(SecondsUntil([&] { return !t.player->IsInvincible(); }) >= 0.5f);
    t.player->EnableShield(true, 10);
    t.player->OnHit("laser");
    t.player->EnableShield(false, 0);
    profile->SetGodMode(true);
    Frames(3);
    t.player->OnHit("laser");
    CHECK_EQUAL(hits, 1);
    profile->SetGodMode(false);
    Frames(1);
    t.player->OnHit("laser");
    CHECK_EQUAL(hits, 2);
}

namespace {
struct MagnetTestCoin : Component, IMagnetizable {
    int pulls = 0;
    float speed = 0;
    void StartMagnet(GameObject*, float s) override { pulls++; speed = s; }
};
COMPONENT(MagnetTestCoin)
}

TEST("the magnet pulls pickups; the ultra magnet everything but the world, the player, and dangers ahead of him") {
    Track t;
    GameObject* ground = t.Ground(-10, 10);
    auto place = [](const char* layer, float x) {
        auto* o = new GameObject(layer);
        o->layer = LayerIndex(layer);
        o->SetPosition({x, 1});
        o->AddComponent<BoxCollider>()->isTrigger = true;
        return o;
    };
    auto* coin = place("Pickup", 2)->AddComponent<MagnetTestCoin>();
    auto* ahead = place("Obstacle", 3);
    auto* behind = place("Enemy", -3);
    Frames(5);
    CHECK_EQUAL(coin->pulls, 0);
    t.player->ApplyMagnetSettings(4, 9, LayerMask{"Pickup"}, 0);
    t.player->EnableMagnet(true);
    Frames(1);
    CHECK(coin->pulls == 1 && coin->speed == 9);
    CHECK_NEAR(behind->Position().x, -3, 1e-5);
    t.player->EnableMagnet(false);

    Assets::LoadText("test-ultra: GameplayModifierSO { type: UltraMagnetic }", "player-test-ultra.txt");
    auto* modifiers = (new GameObject("modifiers"))->AddComponent<GameplayModifierManager>();
    modifiers->Add(Assets::Find<GameplayModifierSO>("test-ultra"));
    Vec3 groundPlace = ground->Position(), playerPlace = t.player->gameObject->Position();
    Frames(10);
    CHECK(coin->speed == 15);
    CHECK_NEAR(ahead->Position().x, 3, 1e-5);
    CHECK_NEAR(behind->Position().x, -3 + 4.5 * 10 * Frame, 0.05);
    CHECK(ground->Position() == groundPlace);
    CHECK_NEAR(t.player->gameObject->Position().x, playerPlace.x, 1e-6);
    Frames(60);
    CHECK(behind->Position().x < t.player->gameObject->Position().x - 1);   // it never catches up

    const int pulls = coin->pulls;
    t.run->State = GameplayState::Outro;                  // in front of an open treasure
    Frames(5);
    CHECK_EQUAL(coin->pulls, pulls);
}

TEST("one finger makes one gesture, in the direction of its longer side") {
    static std::string heard;
    heard.clear();
    EventBus& bus = EventBus::Instance();
    auto up = bus.SubscribeWithToken<SwipeUpEvent>([](auto&) { heard += "up "; });
    auto down = bus.SubscribeWithToken<SwipeDownEvent>([](auto&) { heard += "down "; });
    auto left = bus.SubscribeWithToken<SwipeLeftEvent>([](auto&) { heard += "left "; });
    auto right = bus.SubscribeWithToken<SwipeRightEvent>([](auto&) { heard += "right "; });
    auto tap = bus.SubscribeWithToken<TapEvent>([](auto&) { heard += "tap "; });
    Input::SetTouchscreen(true);
    (new GameObject("finger"))->AddComponent<PlayerInputHandler>();
    const struct { Vec2 way; int frames; const char* gesture; } cases[] = {
        {{0, 50}, 5, "up "}, {{0, 49.9f}, 5, "tap "}, {{60, 60}, 5, "up "}, {{60, -60}, 5, "down "}, {{61, -60}, 5, "right "}, {{-90, 10}, 5, "left "},
        {{0, 200}, 70, "up "}, {{0, 20}, 70, ""}};        // after a rest
    for (auto& c : cases) {
        heard.clear();
        Vec2 from{300, 300};
        Input::FeedTouch(1, from, true);
        Frames(c.frames);
        Input::FeedTouch(1, from + c.way, true);
        Frames(1);
        Input::FeedTouch(1, from + c.way, false);
        Frames(1);
        CHECK_EQUAL(heard, c.gesture);
    }

    heard.clear();
    for (Vec2 way : {Vec2{0, 90}, Vec2{90, 0}}) {
        Input::FeedTouch(1, {}, true);
        Input::FeedTouch(1, way, false);
    }
    Frames(1);                                            // a long one, which gets both
    CHECK_EQUAL(heard, "up right ");
    Input::SetTouchscreen(false);
    World::Clear();
}

TEST("each finger makes its own gestures, and may rest before") {
    static std::string heard;
    EventBus& bus = EventBus::Instance();
    static double began;
    auto any = bus.SubscribeWithToken<GestureEvent>([](auto& gesture) {
        heard += gesture.direction.y > 0 ? "up " : gesture.direction.y < 0 ? "down " : "tap ";
        began = gesture.began;
    });
    Input::SetTouchscreen(true);
    (new GameObject("fingers"))->AddComponent<PlayerInputHandler>();
    struct Move { int finger; float y; bool pressed; int frames; };   // frames: until the next move
    const struct { const char* what; std::vector<Move> moves; const char* gestures; } cases[] = {
        {"one rests, another swipes and taps", {{1, 0, true, 90}, {2, 0, true, 3}, {2, 80, false, 9}, {2, 0, true, 3}, {2, 9, false, 9}, {1, 0, false, 9}}, "up tap "},
        {"the first is lifted late", {{1, 0, true, 3}, {1, 80, true, 9}, {2, 0, true, 3}, {2, 80, false, 12}, {1, 80, false, 9}}, "up up "},
        {"both at once", {{1, 0, true, 1}, {2, 0, true, 3}, {2, 80, false, 1}, {1, 80, false, 9}}, "up "},
        {"a resting thumb drifts", {{1, 0, true, 30}, {1, -14, true, 30}, {1, -28, true, 30}, {1, -42, true, 30}, {1, 12, false, 9}}, "up "},
        {"it settles elsewhere first", {{1, 0, true, 9}, {1, 90, true, 90}, {1, 30, false, 9}}, "down "},
        {"it lies still after its swipe", {{1, 0, true, 90}, {1, 80, true, 30}, {1, 80, false, 9}}, "up "},
        {"it stops on its way", {{1, 0, true, 3}, {1, 40, true, 30}, {1, 80, false, 9}}, "up "},
        {"it goes out and back", {{1, 0, true, 3}, {1, 80, true, 3}, {1, 0, false, 9}}, "tap "},
        {"it takes too long", {{1, 0, true, 3}, {1, 80, true, 90}, {1, 80, false, 9}}, ""}};
    for (auto& c : cases) {
        heard = std::string(c.what) + ": ";
        for (const Move& move : c.moves) {
            Input::FeedTouch(move.finger, {300, 300 + move.y}, move.pressed);
            Frames(move.frames);
        }
        CHECK_EQUAL(heard, std::string(c.what) + ": " + c.gestures);
    }

    heard = "it creeps: ";
    float y = 300;
    for (int i = 0; i < 90; i++, y--) { Input::FeedTouch(1, {300, y}, true); Frames(1); }
    Input::FeedTouch(1, {300, y + 120}, false);
    Frames(9);
    CHECK_EQUAL(heard, "it creeps: up ");

    heard = "time stops under a swipe, and another one follows: ";
    Input::FeedTouch(1, {300, 300}, true);
    Frames(1);
    Input::FeedTouch(1, {300, 400}, true);
    Frames(3);
    Time::timeScale = 0;
    const double stopped = Time::unscaledTime;
    Frames(90);
    Input::FeedTouch(1, {300, 480}, false);
    Frames(9);
    Time::timeScale = 1;
    CHECK_EQUAL(heard, "time stops under a swipe, and another one follows: up ");
    CHECK(began > stopped);                               // or a hack would take it for one that was meant for the run

    heard.clear();
    Input::FeedTouch(1, {300, 300}, true);
    Frames(3);
    Input::FeedTouch(1, {300, 400}, true);
    Frames(1);
    Input::Release();                                     // the system took the finger over
    Frames(9);
    CHECK_EQUAL(heard, "");
    Input::SetTouchscreen(false);
    World::Clear();
}

TEST("a swipe that begins in the countdown after a pause counts if it ends in play; one that begins on the pause menu never does") {
    auto* run = (new GameObject("run"))->AddComponent<GameplayManager>();
    (new GameObject("finger"))->AddComponent<PlayerInputHandler>();
    int heard = 0;
    auto up = EventBus::Instance().SubscribeWithToken<SwipeUpEvent>([&](auto&) { heard++; });
    Input::SetTouchscreen(true);
    const struct { bool onMenu, endsInPlay; int gestures; } cases[] = {{false, true, 1}, {false, false, 0}, {true, true, 0}};
    for (auto& c : cases) {
        heard = 0;
        run->State = GameplayState::Paused;
        run->IsResuming = !c.onMenu;
        Input::FeedTouch(1, {300, 300}, true);
        Frames(1);
        run->IsResuming = true;
        Frames(1);
        if (c.endsInPlay) run->State = GameplayState::Playing;
        Input::FeedTouch(1, {300, 400}, false);
        Frames(1);
        CHECK_EQUAL(heard, c.gestures);
    }
    Input::SetTouchscreen(false);
    World::Clear();
}

TEST("a jump buffered before a fall isn't made after the revive") {
    Track t(3);
    t.Ground(-10, 10);
    t.Swipe<SwipeUpEvent>();
    Frames(5);
    t.Swipe<SwipeUpEvent>();                              // no jump is left: it is buffered until the landing
    t.run->State = GameplayState::Continue;               // the last life is lost, and bought back
    Frames(60);
    t.player->GetComponent<Body>()->SetPosition({0, FeetToBody});
    t.player->ForceIdle();
    t.run->State = GameplayState::Playing;
    t.told.clear();
    Frames(20);
    CHECK_EQUAL(t.told, "");
}

TEST("a revived character stands until the player has control, and then runs") {
    Track t;
    t.Ground(-10, 10);
    Frames(5);
    auto shown = [&] { return t.player->gameObject->GetComponentInChildren<SkeletonRenderer>()->state.Current(0)->Name(); };
    t.run->State = GameplayState::PreGame;                // the countdown of a revive
    t.player->ForceIdle();
    Frames(5);
    CHECK_EQUAL(shown(), "idle");
    t.run->State = GameplayState::Playing;
    Frames(1);
    CHECK_EQUAL(shown(), "run");
}

TEST("effects return to their pool and are seen again, also when the player was hidden meanwhile") {
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    Track t;
    t.Ground(-10, 10);
    Frames(5);
    auto puff = Assets::Find<Template>("jump-puff");
    t.Swipe<SwipeUpEvent>();
    Frames(2);
    CHECK_EQUAL(pools->GetInUseCount(puff), 1);
    t.run->RegisterPlayer(t.player.get());
    t.run->SetPlayerPresent(false);
    Frames(60);
    CHECK(pools->GetInUseCount(puff) == 0 && pools->GetAvailableCount(puff) == 1);
    t.run->SetPlayerPresent(true);
    Frames(60);

    GameObject* shown = nullptr;
    auto token = pools->OnObjectGet.Listen([&](const Template* source, GameObject* instance) { if (source == puff) shown = instance; });
    t.Swipe<SwipeUpEvent>();
    Frames(2);
    CHECK_EQUAL(pools->GetTotalCreated(puff), 1);
    for (GameObject* part : shown->Children()) CHECK(part->GetComponent<ParticleSystem>()->ParticleCount() > 0);

    Destroy(t.player->gameObject);                        // with an effect still under way
    Frames(2);
    CHECK(pools->GetInUseCount(puff) == 0 && pools->GetAvailableCount(puff) == 0);
}

TEST("a landing is seen after a real fall, larger after a faster one") {
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    auto landing = [] { UseGameAssets(); return Assets::Find<Template>("landing"); }();
    std::vector<Ref<GameObject>> seen;
    auto token = pools->OnObjectGet.Listen([&](const Template* source, GameObject* instance) { if (source == landing) seen.push_back(instance); });
    Track t(0.15f);                                       // a step down
    t.Ground(-10, 10);
    Frames(30);
    CHECK(t.Grounded() && seen.empty());
    t.Swipe<SwipeUpEvent>();
    Frames(5);
    SecondsUntil([&] { return t.Grounded(); });
    CHECK_EQUAL(int(seen.size()), 1);
    float size = seen[0]->LocalScale().x;
    Frames(60);
    t.Swipe<SwipeUpEvent>();
    Frames(15);
    t.Swipe<SwipeDownEvent>();
    SecondsUntil([&] { return t.Grounded(); });
    CHECK(seen.size() == 2 && seen[1]->LocalScale().x > size + 0.1f);
}

TEST("the after-images of a dash keep its colour until they are gone") {
    Track t;
    t.Ground(-10, 99);
    Frames(5);
    t.Swipe<SwipeRightEvent>();
    SecondsUntil([&] { return t.player->IsDashing(); });
    SecondsUntil([&] { return !t.player->IsDashing(); });
    int seen = 0;
    for (int i = 0; i < 10; i++) {
        Frames(1);
        for (auto* image : FindAll<SkeletonStill>()) {
            seen++;
            CHECK(image->color.r < image->color.b);       // cyan, not white
        }
    }
    CHECK(seen > 0);
}

TEST("a character dissolves in its own colour, also after a teleport") {
    Track t;
    DissolveConfigSO config;
    config.edgeColor = {1, 0, 0, 1};
    DissolveHandler dissolve(&config);
    dissolve.Initialize({.Player = t.player.get(), .View = {}, .VfxParent = t.player->gameObject, .CoroutineRunner = t.player.get()});
    t.run->RegisterPlayer(t.player.get());
    t.run->TeleportPlayer({2, FeetToBody}, false, 0, false);
    Wait(1);
    dissolve.SetAmount(0.5f);
    CHECK(t.player->gameObject->GetComponentInChildren<SkeletonRenderer>()->block.GetColor("_EdgeColor") == config.edgeColor);
}

TEST("the slow motion of a dash ends at the normal speed, whatever comes in between") {
    UseGameAssets();
    (new GameObject("time"))->AddComponent<TimeManager>();
    Track t;
    DashVfxConfigSO config;
    config.enableTimeDilation = true;
    config.timeDilationScale = 0.5f;
    config.timeDilationDuration = 0.2f;
    auto dash = std::make_unique<DashVfxHandler>(&config, nullptr);
    dash->Initialize({.Player = t.player.get(), .View = {}, .VfxParent = t.player->gameObject, .CoroutineRunner = t.player.get()});
    auto now = [&] { return Time::timeScale; };

    t.player->OnDashStarted();
    Frames(6);
    CHECK(now() == 0.5f);
    t.player->OnDashStarted();                            // within the slow motion of the first
    Frames(9);
    CHECK(now() == 0.5f);                                 // the first would have ended by now
    Frames(6);
    CHECK(now() == 1);

    t.player->OnDashStarted();
    Frames(1);
    dash->Cleanup();                                      // the run ends
    CHECK(now() == 1);
}
