// Physics queries, contact hooks, and how bodies move between the steps.
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "tests/test.h"

namespace {
std::string contacts;

struct Feeler : Component {
    std::string word = "?";
    bool destroys = false;
    Vec2 normal, speed, point;
    void Tell(const char* what, Collider& other) { contacts += word + what + other.gameObject->name + " "; }
    void OnTriggerEnter(Collider& c) override { Tell("+", c); if (destroys) Destroy(c.gameObject); }
    void OnTriggerStay(Collider& c) override { Tell("=", c); }
    void OnTriggerExit(Collider& c) override { Tell("-", c); }
    void OnCollisionEnter(const Collision& c) override { Tell("[", c.collider); normal = c.normal; speed = c.relativeVelocity; point = c.point; }
    void OnCollisionExit(const Collision& c) override { Tell("]", c.collider); }
};
COMPONENT(Feeler)

struct Scroller : Component { void Update() override { gameObject->Move(-10 * Time::deltaTime, 0); } };
COMPONENT(Scroller)

struct Walker : Component {                               // stands on the ground below its front corner
    void FixedUpdate() override {
        auto body = GetComponent<Body>();
        if (auto ground = Raycast(body->Position() + Vec2{0.5f, 2}, {0, -1}, 9, LayerMask(2)))
            body->MovePosition({body->Position().x, ground->point.y + 0.5f});
    }
};
COMPONENT(Walker)

template <class Shape> Shape* Add(const char* name, Vec2 at, Vec2 size, bool trigger = false, GameObject* parent = nullptr) {
    auto* o = new GameObject(name, parent);
    o->SetPosition(at);
    auto* c = o->AddComponent<Shape>();
    if constexpr (requires { c->size; }) c->size = size; else c->radius = size.x;
    c->isTrigger = trigger;
    return c;
}

Body* AddPlayer(Vec2 at) {
    auto* o = Add<BoxCollider>("player", at, {1, 1})->gameObject;
    o->AddComponent<Feeler>()->word = "p";
    contacts.clear();
    return o->AddComponent<Body>();
}

void Steps(int count) { for (int i = 0; i < count; i++) RunFrame(Time::fixedDeltaTime); }

struct Fresh { Fresh() { World::Clear(); RunFrame(0.019); contacts.clear(); } ~Fresh() { World::Clear(); } };
}

TEST("rays find the nearest solid, with its surface") {
    Fresh fresh;
    auto* ground = Add<BoxCollider>("ground", {0, -1}, {10, 2});
    auto* next = Add<BoxCollider>("next", {10, -1}, {10, 2});
    Add<CircleCollider>("coin", {0, 2}, {0.5f, 0}, true);
    auto* ball = Add<CircleCollider>("ball", {3, 2}, {1, 0});
    auto* pill = Add<CapsuleCollider>("pill", {-3, 2}, {1, 2});
    auto* slope = new GameObject("slope");
    slope->SetPosition({20, 0, 0});
    auto* polygon = slope->AddComponent<PolygonCollider>();
    polygon->paths = {{{0, 0}, {10, 10}, {10, -1}, {5, -1}, {5, 2}, {4, 2}, {4, -1}, {0, -1}}};   // concave: a notch from below
    auto* line = (new GameObject("line"))->AddComponent<EdgeCollider>();
    line->points = {{40, 1}, {50, 1}};

    struct { Vec2 from, way; float distance; Collider* hit; Vec2 normal; } cases[] = {
        {{0, 5}, {0, -1}, 5, ground, {0, 1}},
        {{5, 5}, {0, -1}, 5, ground, {0, 1}},             // on the seam of two pieces
        {{0, -1}, {0, -1}, 0, ground, {0, 1}},            // starts inside: the normal is opposite to the ray
        {{0, 0}, {0, -1}, 0, ground, {0, 1}},             // starts on the surface
        {{3, 9}, {0, -2}, 6, ball, {0, 1}},
        {{-3, 9}, {0, -1}, 6, pill, {0, 1}},
        {{-9, 2}, {1, 0}, 5.5f, pill, {-1, 0}},
        {{22, 9}, {0, -1}, 7, polygon, {-0.70711f, 0.70711f}},
        {{24.5f, -5}, {0, 1}, 7, polygon, {0, -1}},       // up into the notch
        {{45, 3}, {0, -1}, 2, line, {0, 1}},
        {{45, 0}, {0, 1}, 1, line, {0, -1}},
    };
    for (auto& c : cases) {
        auto hit = Raycast(c.from, c.way, 20, LayerMask(AllLayers));
        CHECK(hit && (hit->collider == c.hit || (c.hit == ground && hit->collider == next)));
        if (!hit) continue;
        CHECK_NEAR(hit->distance, c.distance, 1e-4);
        CHECK_NEAR(Length(hit->normal - c.normal), 0, 1e-4);
    }
    CHECK(!Raycast({0, 5}, {0, -1}, 4.9f, LayerMask(AllLayers)));
    CHECK(!Raycast({0, 0.001f}, {0, 1}, 20, LayerMask(AllLayers)));
    CHECK(!Raycast({0, 5}, {0, -1}, 20, LayerMask(2)));

    RayHit hits[4];
    CHECK_EQUAL(Raycast({0, 5}, {0, -1}, 20, LayerMask(AllLayers), hits, Triggers::Include), 2);
    CHECK(hits[0].collider->gameObject->name == "coin" && hits[1].collider == ground);
    CHECK_EQUAL(CircleCast({0, 5}, 0.5f, {0, -1}, 20, LayerMask(AllLayers), hits), 1);
    CHECK_NEAR(hits[0].distance, 4.5, 1e-4);
    CHECK_NEAR(hits[0].point.y, 0, 1e-4);
}

TEST("queries see every change at once") {
    Fresh fresh;
    auto* parent = new GameObject("level");
    auto* box = Add<BoxCollider>("box", {0, 0}, {2, 2}, false, parent);
    auto count = [](Vec2 at) { return OverlapCircle(at, 0.1f, LayerMask(AllLayers)); };
    CHECK_EQUAL(count({0, 0}), 1);
    parent->SetPosition({5, 0, 0});
    CHECK(count({0, 0}) == 0 && count({5, 0}) == 1);
    box->size = {20, 2};
    CHECK_EQUAL(count({0, 0}), 1);
    box->gameObject->SetRotation(Quat::Angle(90));
    CHECK(count({0, 0}) == 0 && count({5, 9}) == 1);
    CHECK_NEAR(box->WorldBounds().max.y, 10, 1e-4);
    CHECK_NEAR(Length(box->ClosestPoint({9, 0}) - Vec2{6, 0}), 0, 1e-4);
    auto* body = parent->AddComponent<Body>();
    body->simulated = false;
    CHECK_EQUAL(count({5, 0}), 0);
    body->simulated = true;
    box->SetEnabled(false);
    CHECK_EQUAL(count({5, 0}), 0);
    box->SetEnabled(true);
    Destroy(box);
    CHECK_EQUAL(count({5, 0}), 0);
}

TEST("a body at rest touches colliders that scroll past it") {
    Fresh fresh;
    auto* level = new GameObject("level");
    auto* coin = Add<CircleCollider>("coin", {1.6f, 0}, {0.5f, 0}, true, level);
    coin->gameObject->AddComponent<Feeler>()->word = "c";
    AddPlayer({0, 0});
    Steps(2);
    CHECK_EQUAL(contacts, "");
    for (int i = 0; i < 4; i++) { level->Move(-0.9, 0); Steps(1); }
    CHECK_EQUAL(contacts, "p+coin c+player p=coin c=player p-coin c-player ");
}

TEST("thin and fast colliders are never missed, but a teleport touches nothing on its way") {
    struct { float x; bool teleport; const char* expected; } cases[] = {
        {3.9f, false, "p+wire p-wire "}, {3.9f, true, ""}, {300, false, ""},
    };
    for (auto& c : cases) {
        Fresh fresh;
        Add<BoxCollider>("wire", {2, 0}, {0.01f, 3}, true);
        Body* player = AddPlayer({0, 0});
        Steps(1);
        if (c.teleport) player->SetPosition({c.x, 0}); else player->MovePosition({c.x, 0});
        Steps(3);
        CHECK_EQUAL(contacts, c.expected);
    }
}

TEST("a body that changes its shape on the way touches what it passes with both shapes") {
    struct { const char* name; Vec2 at, size; const char* expected; } cases[] = {
        {"barrier", {1.5f, 1.2f}, {1, 1}, ""},            // who stands up behind it hasn't run into it
        {"beam", {1.5f, 0}, {0.1f, 1}, "p+beam p-beam "},
    };
    for (auto& c : cases) for (bool scales : {false, true}) for (bool isLater : {false, true}) {
        Fresh fresh;
        auto add = [&] { Add<BoxCollider>(c.name, c.at, c.size, true)->gameObject->AddComponent<Body>(); };
        if (!isLater) add();
        Body* player = AddPlayer({0, 0});
        if (isLater) add();
        Steps(1);
        player->MovePosition({3, 0});
        if (scales) player->gameObject->SetLocalScale({1, 3, 1}); else player->GetComponent<BoxCollider>()->size.y = 3;
        Steps(2);
        CHECK_EQUAL(contacts, c.expected);
    }
}

TEST("a landing calls the hooks of both sides, with the ground's normal") {
    Fresh fresh;
    auto* ground = Add<BoxCollider>("ground", {0, -1}, {10, 2});
    auto* under = ground->gameObject->AddComponent<Feeler>();
    under->word = "g";
    Body* player = AddPlayer({0, 2});
    auto feeler = player->GetComponent<Feeler>();
    Steps(1);
    player->velocity = {0, -100};                         // 2 units a step: deep into the ground
    Steps(1);
    player->velocity = {};
    CHECK_EQUAL(contacts, "p[ground g[player ");
    CHECK_NEAR(feeler->normal.y, 1, 1e-4);
    CHECK_NEAR(under->normal.y, 1, 1e-4);
    CHECK_NEAR(feeler->point.y, 0, 0.02);
    CHECK_NEAR(feeler->speed.y, 100, 0.01);
    CHECK_NEAR(under->speed.y, -100, 0.01);
    player->MovePosition({0, 0.5f});
    Steps(3);
    ground->gameObject->SetActive(false);
    CHECK_EQUAL(contacts, "p[ground g[player p]ground ");
}

TEST("contacts of one step are delivered in the order in which the colliders were enabled, wherever they are") {
    Fresh fresh;
    for (float x : {2.f, -2.f, 30.f, 0.f, 1.f}) Add<BoxCollider>(std::to_string(int(x)).c_str(), {x, 0}, {0.5f, 3}, true);
    AddPlayer({0, 0})->GetComponent<BoxCollider>()->size = {8, 1};
    auto* second = Add<BoxCollider>("second", {1, 0}, {9, 1}, true);
    second->gameObject->AddComponent<Body>();
    Steps(1);
    CHECK_EQUAL(contacts, "p+2 p+-2 p+0 p+1 p+second ");
}

TEST("a one-way surface is passed from below, from the side and from inside, and carries what comes from above") {
    struct { Vec2 from, way; float turn; bool hit; } rays[] = {
        {{0, 2}, {0, -1}, 0, true},
        {{0, 0.5f}, {0, -1}, 0, true},                    // starts on its top
        {{0, 0.4f}, {0, -1}, 0, false},
        {{0, -2}, {0, 1}, 0, false},
        {{-4, 0}, {1, 0}, 0, false},
        {{0, 2}, {0, -1}, 30, true},                      // turned with its object
        {{0, 2}, {0, -1}, 180, false},
    };
    struct { Vec2 from, velocity; const char* expected; } bodies[] = {
        {{0, 3}, {0, -50}, "p[deck "},
        {{0, 1}, {0, 0}, "p[deck "},                      // stands on it from the start
        {{0, 1}, {5, 0}, "p[deck "},
        {{0, -3}, {0, 50}, ""},
        {{0, 0.2f}, {0, -5}, ""},
        {{-4, 0}, {50, 0}, ""},
    };
    Fresh fresh;
    auto* deck = Add<BoxCollider>("deck", {0, 0}, {4, 1});
    deck->oneWay = true;
    for (auto& ray : rays) {
        deck->gameObject->SetRotation(Quat::Angle(ray.turn));
        CHECK_EQUAL(Raycast(ray.from, ray.way, 5, LayerMask(AllLayers)).has_value(), ray.hit);
    }
    deck->gameObject->SetRotation({});
    for (auto& c : bodies) {
        Body* player = AddPlayer(c.from);
        player->velocity = c.velocity;
        Steps(3);
        CHECK_EQUAL(contacts, c.expected);
        Destroy(player->gameObject);
        Steps(1);
    }
}

TEST("a contact hook may destroy objects, and the remaining ones get their exit contacts") {
    Fresh fresh;
    auto* coin = Add<CircleCollider>("coin", {0, 0}, {0.5f, 0}, true);
    coin->gameObject->AddComponent<Feeler>()->word = "c";
    Body* player = AddPlayer({0, 0});
    player->GetComponent<Feeler>()->destroys = true;
    Steps(3);
    CHECK_EQUAL(contacts, "p+coin p-coin ");
}

TEST("layers that may not touch don't, but queries still find them") {
    Fresh fresh;
    auto layer = LayerName(0);
    Physics::LetTouch(layer, layer, false);
    Add<CircleCollider>("coin", {0, 0}, {0.5f, 0}, true);
    AddPlayer({0, 0});
    Steps(2);
    CHECK_EQUAL(contacts, "");
    CHECK_EQUAL(OverlapCircle({0, 0}, 0.1f, LayerMask(AllLayers), Triggers::Include), 2);
    Physics::LetTouch(layer, layer, true);
    Steps(1);
    CHECK_EQUAL(contacts, "p+coin ");
}

TEST("far from the origin, contacts and rays are as exact as near it") {
    for (double x : {0., 30000.}) {
        Fresh fresh;
        auto* level = new GameObject("level");            // a long run: the parent far to one side, its children far to the other
        auto* ground = Add<BoxCollider>("ground", {0, 0}, {1, 1}, false, level);
        level->SetLocalPosition(-x, 0, 0);
        ground->gameObject->SetLocalPosition(x + 0.001, 0, 0);
        auto hit = Raycast({5, 0}, {-1, 0}, 10, LayerMask(AllLayers));
        CHECK_NEAR(hit->distance, 4.499, 1e-5);

        level->SetLocalPosition(0, 0, 0);
        Add<BoxCollider>("near", {}, {1, 1}, true, level)->gameObject->SetLocalPosition(x + 1.002, 0, 0);
        AddPlayer({})->gameObject->SetLocalPosition(x, 0, 0);   // 2 thousandths from the sensor
        Steps(1);
        CHECK_EQUAL(contacts, "p[ground ");
    }
}

TEST("bodies are drawn smoothly between steps, and their positions stay exact") {
    Fresh fresh;
    Body* player = AddPlayer({0, 0});
    player->interpolate = true;
    player->velocity = {6, 0};
    float last = 0;
    for (int i = 0; i < 60; i++) {
        RunFrame(1 / 60.);
        float x = player->gameObject->Position().x;
        if (i > 2) CHECK_NEAR(x - last, 0.1, 1e-4);
        CHECK(player->Position().x >= x && player->Position().x <= x + 0.1201f);
        last = x;
    }
    player->velocity = {};
    Steps(2);
    CHECK_NEAR(player->Position().x, player->gameObject->Position().x, 1e-6);
    CHECK_NEAR(std::remainder(player->Position().x, 0.12f), 0, 1e-4);
    player->gameObject->SetPosition({50, 0, 0});
    Steps(2);
    CHECK_EQUAL(player->Position().x, 50.f);
}

TEST("a pause stops bodies where they are drawn") {
    Fresh fresh;
    Body* player = AddPlayer({0, 0});
    player->interpolate = true;
    player->velocity = {6, 0};
    for (int i = 0; i < 10; i++) RunFrame(1 / 60.);
    Vec3 drawn = player->gameObject->Position();
    Time::timeScale = 0;
    Time::fixedDeltaTime = 0.000002f;
    for (int i = 0; i < 10; i++) RunFrame(1 / 60.);
    CHECK(player->gameObject->Position() == drawn);
    Time::timeScale = 1;
    Time::fixedDeltaTime = 0.02f;
    RunFrame(1 / 60.);
    CHECK_NEAR(player->gameObject->Position().x - drawn.x, 0.1, 1e-4);
}

TEST("feet stay on a slope that scrolls in frames, not in steps") {
    Fresh fresh;
    auto* level = new GameObject("level");
    level->AddComponent<Scroller>();
    level->layer = 1;
    auto* hill = level->AddComponent<PolygonCollider>();
    hill->paths = {{{-5, 0}, {0, 0}, {40, 16}, {40, -2}, {-5, -2}}};
    Body* player = AddPlayer({0, 0.5f});
    player->interpolate = true;
    player->gameObject->AddComponent<Walker>();
    for (int i = 0; i < 120; i++) {
        RunFrame(1 / 60.);
        if (i < 45) continue;                             // the flat part
        float height = 0.4f * (0 - level->Position().x + 0.5f);   // below the front corner of the box
        CHECK_NEAR(player->gameObject->Position().y - 0.5f, height, 0.001);
    }
}

TEST("a body that falls past an edge is drawn falling") {
    for (float ground : {-4.9f, 6.8f}) {                  // the edge scrolls away from under it, or into it when it has sunk a little
        Fresh fresh;
        auto* level = new GameObject("level");
        level->AddComponent<Scroller>();
        Add<BoxCollider>("ground", {ground, -1}, {10, 2}, false, level);
        auto* body = Add<CapsuleCollider>("player", {0, 0.8f}, {0.6f, 1.6f})->gameObject->AddComponent<Body>();
        body->interpolate = true;
        body->velocity = {0, -1};
        for (float last = 0.8f, y; last > 0.6f; last = y) {
            RunFrame(1 / 60.);
            y = body->gameObject->Position().y;
            CHECK(y <= last);
        }
    }
}

TEST("a dynamic body flies, falls and bounces off solid ground") {
    Fresh fresh;
    Add<BoxCollider>("ground", {0, -1}, {10, 2});
    auto* material = Assets::Create<PhysicsMaterial>("rubber");
    material->bounciness = 0.5f;
    auto drop = [&](bool continuous) {
        auto* ball = Add<CircleCollider>("ball", {0, 2.25f}, {0.25f, 0});
        ball->sharedMaterial = material;
        auto* body = ball->gameObject->AddComponent<Body>();
        body->type = BodyType::Dynamic;
        body->continuous = continuous;
        return body;
    };
    Body *ball = drop(true), *stone = drop(false);
    float top = 0;
    for (int i = 0; i < 200; i++) { Steps(1); if (i > 40) top = std::max(top, ball->Position().y); }
    CHECK_NEAR(top, 0.25 + 2 * 0.25, 0.1);                // half the speed: a quarter of the height
    CHECK_NEAR(ball->Position().y, 0.25, 0.03);
    CHECK(stone->Position().y < -10);
}
