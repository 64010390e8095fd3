// Every kind of platform of the real game, with the player on it or running into it. The world stands still.
#include "engine/draw/sprite.h"
#include "game/core/PoolManager.h"
#include "game/level/ObjectMover.h"
#include "game/level/PlatformData.h"
#include "game/level/ScrollService.h"
#include "game/platforms/ActivatablePlatform.h"
#include "game/platforms/BouncePlatform.h"
#include "game/platforms/MovingPlatform.h"
#include "game/platforms/TeleportPad.h"
#include "game/platforms/VanishingPlatforms.h"
#include "tests/game/track.h"
#include "tests/test.h"

namespace {
// A platform out of its pool, with the player on its middle.
struct Ride : Track {
    PoolManager* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    GameObject* platform = nullptr;

    explicit Ride(const char* name, float feetY = 0.1f) : Track(feetY) { Put(name); }
    void Put(const char* name, Vec3 place = {}) { platform = pools->Get(Assets::Find<Template>(name), place); }
    float Highest(double seconds) {
        float highest = -Infinity;
        for (double t = 0; t < seconds; t += Frame, Frames(1)) highest = std::max(highest, FeetY());
        return highest;
    }
    float Lowest(double seconds) {
        float lowest = Infinity;
        for (double t = 0; t < seconds; t += Frame, Frames(1)) lowest = std::min(lowest, FeetY());
        return lowest;
    }
};
}

TEST("a path is walked at its speed, from its phase, and around where the object was put") {
    ObjectMovement line, circle, wave, points;
    line.linearPointB = {4, 0};
    line.linearStartPhase = 0.75f;                        // halfway, on the way back
    circle.pattern = MovementPattern::Circular;
    circle.circularStartPhase = 0.25f;
    wave.pattern = MovementPattern::SineWave;
    wave.sineTravel = 2;
    wave.sineTravelSpeed = 1;
    points.pattern = MovementPattern::Waypoint;
    points.waypoints = {{0, 0}, {4, 0}};
    const struct { ObjectMovement* path; float seconds; Vec3 offset; } cases[] = {
        {&line, 0, {2, 0}}, {&line, 0.5f, {1, 0}}, {&line, 1.5f, {1, 0}},
        {&circle, 0, {0, 2}}, {&circle, 1, {-2, 0}},
        {&wave, 0, {-2, 0}}, {&wave, 1, {-1, 0.4987f}}, {&wave, 6, {0, 0.2061f}},
        {&points, 0, {0, 0}}, {&points, 1, {2, 0}}, {&points, 3, {2, 0}}};
    for (auto& c : cases) {
        PathWalk walk;
        walk.Start(*c.path);
        for (float t = 0; t < c.seconds - 0.001f; t += 0.01f) walk.Advance(0.01f);
        CHECK_NEAR(walk.Offset().x, c.offset.x, 0.1);
        CHECK_NEAR(walk.Offset().y, c.offset.y, 0.1);
    }
}

TEST("what moves carries the player") {
    const struct { const char* name; float low, high; } cases[] = {{"lift-deck", 0, 1.6f}, {"orbit-deck", -0.9f, 0.9f}, {"elevator", 0, 2.2f}, {"seesaw-deck", -0.05f, 0.05f}};
    for (auto& c : cases) {
        Ride r(c.name, 1);
        Frames(30);
        r.told.clear();
        float low = Infinity, high = -Infinity;
        for (int i = 0; i < 300; i++) {
            Frames(1);
            low = std::min(low, r.FeetY());
            high = std::max(high, r.FeetY());
        }
        CHECK_EQUAL(r.told, "");                          // it never lost the ground
        CHECK_NEAR(low, c.low, 0.08);
        CHECK_NEAR(high, c.high, 0.08);
    }
}

TEST("what moves starts from its place again after it was switched off and on") {
    for (const char* name : {"lift-deck", "orbit-deck", "seesaw-deck", "elevator"}) {
        Ride r(name, 1);
        auto part = r.platform->FindChild("cabin") ? r.platform->FindChild("cabin") : r.platform;
        const Vec3 place = part->Position();
        const float angle = part->Rotation().AngleZ();
        Wait(0.9);
        CHECK(Length(part->Position() - place) > 0.2f || std::abs(part->Rotation().AngleZ() - angle) > 2);
        r.platform->SetActive(false);
        r.platform->SetActive(true);
        CHECK_NEAR(Length(part->Position() - place), 0, 0.01);
        CHECK_NEAR(part->Rotation().AngleZ(), angle, 0.01);
    }
}

TEST("a platform that throws the player does so each time, to the same height") {
    const struct { const char* name; float height; } cases[] = {{"bouncer", 4.5f}, {"trampoline", 5.3f}, {"net", 5.8f}};
    for (auto& c : cases) {
        Ride r(c.name, 0.5f);
        for (int i = 0; i < 2; i++) {
            Frames(10);
            CHECK_NEAR(r.Highest(1), c.height, 0.4);
        }
    }
}

TEST("a swipe up at the moment of the throw neither slows the player nor costs his second jump") {
    Ride r("trampoline", 0.5f);
    CHECK(Happens([&] { return r.player->VelocityY() > 20; }, 1));
    r.Swipe<SwipeUpEvent>();
    CHECK_NEAR(r.Highest(0.4), 5.3, 0.4);
    r.told.clear();
    r.Swipe<SwipeUpEvent>();
    Frames(2);
    CHECK_EQUAL(r.told, "double ");
}

TEST("a net that throws anything also throws what falls onto it") {
    Ride r("net", 20);
    r.platform->GetComponent<Trampoline>()->targetTag.clear();
    auto* crate = new GameObject("crate");
    crate->SetPosition({1, 3});
    crate->AddComponent<BoxCollider>();
    auto* body = crate->AddComponent<Body>();
    body->type = BodyType::Dynamic;
    body->continuous = true;
    CHECK(Happens([&] { return body->velocity.y > 20; }, 2));
}

TEST("a push along the road goes on behind a net") {
    Ride r("net", 2);
    (new GameObject("scroll"))->AddComponent<ScrollService>()->Initialize(10);
    r.player->Throw({8, 0});
    CHECK(Happens([&] { return r.player->VelocityY() > 20; }, 0.5));
    CHECK(r.player->PushSpeed() > 0);
}

TEST("a pad that moves anything leaves the level in its place") {
    Ride r("beam-pad", 20);
    r.platform->GetComponent<TeleportPad>()->targetTag.clear();
    auto *level = new GameObject("level"), *crate = new GameObject("crate", level);
    crate->SetPosition({2, 0.5f});
    crate->AddComponent<BoxCollider>();
    crate->AddComponent<Body>()->velocity = {-6, 0};
    CHECK(Happens([&] { return crate->Position().y > 4; }, 1));
    CHECK(level->Position() == Vec3());
}

TEST("pads throw whoever runs into them, and up a ramp also along the road") {
    const struct { const char* name; float height; bool ahead; } cases[] = {{"vent", 5.8f, false}, {"ramp", 4.5f, true}, {"speed-pad", 0, true}};
    for (auto& c : cases) {
        Ride r("deck", 0);
        (new GameObject("scroll"))->AddComponent<ScrollService>()->Initialize(10);
        Frames(5);
        r.Put(c.name);
        Wait(0.15);
        CHECK_EQUAL(r.X() > 0.3f, c.ahead);
        CHECK_NEAR(r.Highest(0.6), c.height, 0.5);
    }
}

TEST("a jump off the ice goes higher, and only that one") {
    Ride r("ice-deck");
    Frames(10);
    r.Swipe<SwipeUpEvent>();
    CHECK_NEAR(r.Highest(1), 4.4, 0.3);
    r.pools->Return(r.platform);
    r.Put("deck");
    r.player->GetComponent<Body>()->SetPosition({0, FeetToBody + 0.2f});
    Frames(30);
    r.Swipe<SwipeUpEvent>();
    CHECK_NEAR(r.Highest(1), 2.6, 0.2);
}

TEST("a platform that breaks drops the player, and is whole again at its next use") {
    const struct { const char* name; double holds; } cases[] = {{"loose-deck", 0.7}, {"brick-deck", 1.3}, {"glitch-deck", 2.1}};
    for (auto& c : cases) {
        Ride r(c.name, 0);
        for (int use = 0; use < 2; use++) {
            CHECK(r.Lowest(c.holds - 0.1) > -0.1f);
            float low = r.Lowest(1.2);
            if (low >= -2) FAIL(std::string(c.name) + " still carries " + Shown(low));
            Wait(3);
            GameObject* used = r.platform;
            r.pools->Return(used);
            r.Put(c.name);
            CHECK(r.platform == used);
            r.player->GetComponent<Body>()->SetPosition({0, FeetToBody});
            r.player->ForceIdle();
        }
    }
}

TEST("a platform can throw the player, move and fall, each as its level says") {
    UseGameAssets();
    Assets::LoadText("wild-deck: lift-deck { FallingPlatform { fallDelay: 9 }  BouncePlatform }", "platforms.txt");
    Ride r("wild-deck", 1);
    PlatformRuntimeOverrides own{.overrideBounce = true, .bounceJumpForce = 24, .overrideFalling = true, .fallingDelay = 0.5f};
    own.ApplyTo(r.platform);
    CHECK_NEAR(r.Highest(1.3), 6.5, 1);
    CHECK(r.platform->Position().y < -2);
}

TEST("a flickering platform keeps the look that its level gives it") {
    Ride r("glitch-deck");
    auto look = Assets::Find<Material>("cut");
    auto face = r.platform->GetComponentInChildren<SpriteRenderer>();
    face->material = look;
    CHECK(Happens([&] { return face->material != look; }, 2.2));
    CHECK(Happens([&] { return face->material == look && face->Enabled(); }, 2));
    r.platform->GetComponent<GlitchPlatform>()->glitchMaterial = nullptr;
    face->material = nullptr;                             // at its next use, in a level without a theme
    Wait(3.2);
    CHECK(!face->material);
}

TEST("hidden stairs appear with their switch, and are hidden again at their next use") {
    Ride r("hidden-stair", 5);
    for (int use = 0; use < 2; use++) {
        r.player->GetComponent<Body>()->SetPosition({0, FeetToBody + 3});
        CHECK(r.Lowest(0.6) < 1);                         // falls through the hidden stairs
        r.player->GetComponent<Body>()->SetPosition({-12, FeetToBody + 1});
        Frames(5);
        r.player->GetComponent<Body>()->SetPosition({0, FeetToBody + 3});
        CHECK_NEAR(r.Lowest(0.6), 2.2, 0.01);
        r.pools->Return(r.platform);
        r.Put("hidden-stair");
    }
}
