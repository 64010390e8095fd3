// Portals, gates and what players place: the real game's objects, with its player running into them.
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/PoolManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/level/PlatformData.h"
#include "game/placeables/PlaceableBase.h"
#include "game/placeables/PlaceablePickup.h"
#include "game/placeables/PlaceableSpawner.h"
#include "game/platforms/PortalPair.h"
#include "game/platforms/TeleportPlatform.h"
#include "tests/game/track.h"
#include "tests/test.h"

namespace {
struct Course : Track {
    PoolManager* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    Course() { Ground(-50, 50); }
    GameObject* Put(const char* name, Vec3 place) { return pools->Get(Assets::Find<Template>(name), place); }
    void RunInto(GameObject* thing) { player->GetComponent<Body>()->SetPosition(thing->Position().xy()); Frames(2); }
};
}

TEST("of two portals the rear one leads to the other, and only ahead") {
    const struct { PortalRole rear, front; bool enterRear, arrives; } cases[] = {
        {PortalRole::Auto, PortalRole::Auto, true, true}, {PortalRole::Auto, PortalRole::Auto, false, false},
        {PortalRole::EntryOnly, PortalRole::ExitOnly, true, true}, {PortalRole::EntryOnly, PortalRole::ExitOnly, false, false},
        {PortalRole::ExitOnly, PortalRole::Bidirectional, true, false}, {PortalRole::ExitOnly, PortalRole::Bidirectional, false, false}};
    for (auto& c : cases) {
        Course r;
        auto rear = r.Put("portal-entry", {10, 1.6f})->GetComponent<PortalPair>(), front = r.Put("portal-exit", {14, 6})->GetComponent<PortalPair>();
        rear->role = c.rear;
        front->role = c.front;
        r.RunInto((c.enterRear ? rear : front)->gameObject);
        CHECK_EQUAL(r.X() > 13 && c.enterRear, c.arrives);
    }
}

TEST("a third portal of one name leads nowhere until one of the two is gone") {
    Course r;
    PortalPair* portals[3];
    for (auto*& p : portals) p = r.Put("portal-entry", {})->GetComponent<PortalPair>();
    CHECK_EQUAL(portals[0]->GetOther(), portals[1]);
    CHECK_EQUAL(portals[1]->GetOther(), portals[0]);
    CHECK(!portals[2]->GetOther());
    r.pools->Return(portals[1]->gameObject);
    CHECK(!portals[0]->GetOther());
    auto next = r.Put("portal-exit", {})->GetComponent<PortalPair>();
    CHECK(next->GetOther() == portals[0]);
}

TEST("a player who enters a warp gate is hidden until its exit arrives, also when the gate is switched off") {
    for (bool switchedOff : {false, true}) {
        Course r;
        GameObject* gate = r.Put("warp-gate", {0.2f, 1.6f});
        PlatformRuntimeOverrides overrides;
        overrides.overrideTeleport = true;
        overrides.teleportOffset = {8, 3};
        overrides.ApplyTo(gate);
        Wait(0.2);
        CHECK(!r.player->Enabled() && r.player->IsInvincible());
        if (switchedOff) r.pools->Return(gate);
        else for (int i = 0; i < 128 && !r.player->Enabled(); i++) { gate->Move(-0.125f, 0); Frames(1); }
        CHECK(r.player->Enabled());
        CHECK_NEAR(r.X(), switchedOff ? 8.2 : 0, 0.2);
        CHECK_NEAR(r.FeetY(), 4.6 - FeetToBody, 0.5);
        Wait(0.7);
        CHECK(!r.player->IsInvincible());
    }
}

TEST("the exit of a warp gate may look like the gate, and lets the player pass") {
    Course r;
    Assets::LoadText("twin-gate: warp-gate { TeleportPlatform { exitPortalPrefab: twin-gate } }", "portals.txt");
    GameObject* exit = r.Put("twin-gate", {5, 1.6f})->FindChild("twin-gate_ExitPortal");
    CHECK(!exit->FindChild("twin-gate_ExitPortal"));
    r.RunInto(exit);
    Wait(0.2);
    CHECK(r.player->Enabled());
}

TEST("a warp gate whose exit isn't ahead lets the player pass") {
    Course r;
    r.Put("warp-gate", {5, 1.6f})->GetComponent<TeleportPlatform>()->exitOffset = {-8, 0};
    r.player->GetComponent<Body>()->SetPosition({5, FeetToBody});
    Wait(0.3);
    CHECK(r.player->Enabled());
}

TEST("an object placed for a limited time warns before it disappears, and its time can be extended") {
    Course r;
    auto bridge = r.Put("placed-bridge", {0, 5})->GetComponent<PlaceableBase>();
    CHECK(!bridge->HasLifetime() && bridge->RemainingLifetime() == Infinity);
    bridge->expirationWarningObject = new GameObject("warning", bridge->gameObject);
    bridge->expirationWarningObject->SetActive(false);
    bridge->SetLifetime(3);
    auto warns = [&] { return bridge->expirationWarningObject->ActiveSelf(); };
    Wait(0.9);
    CHECK(!warns());
    Wait(0.2);
    CHECK(warns());
    bridge->ExtendLifetime(2);
    CHECK(!warns());
    Wait(3.8);
    CHECK(warns() && bridge->IsActive());
    Wait(0.2);
    CHECK(!bridge->IsActive());
}

TEST("a capsule gives the placeable that it shows, at least one, and placing uses one up") {
    Course r;
    PlaceableInventory owned;
    PlaceableInventory::OfPlayer = &owned;
    auto bridge = Assets::Find<PlaceableItemSO>("bridge");
    const struct { int shown, brought; } cases[] = {{3, 3}, {1, 1}, {0, 1}, {-5, 1}};
    for (auto& c : cases) {
        owned.Reset();
        GameObject* capsule = r.Put("supply", {0, 20});
        capsule->GetComponent<PlaceablePickup>()->SetItem(bridge, c.shown);
        r.RunInto(capsule);
        CHECK_EQUAL(bridge->GetOwnedCount(), c.brought);
    }
    (new GameObject("game"))->AddComponent<GameManager>()->contentCatalog = Assets::Find<GameContentCatalogSO>("GameContentCatalog");
    auto* spawner = (new GameObject("spawner"))->AddComponent<PlaceableSpawner>();
    CHECK(spawner->SpawnAndConsume("bridge", {0, 5}));
    CHECK(!spawner->SpawnAndConsume("bridge", {0, 5}));
    CHECK(!spawner->SpawnAndConsume("nothing", {0, 5}));
}
