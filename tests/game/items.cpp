// Wallet, pickups, bursts and hazards, as a player meets them.
#include "engine/draw/camera.h"
#include "engine/draw/sprite.h"
#include "engine/physics/physics.h"
#include "engine/scene/animator.h"
#include "game/core/IPlayerController.h"
#include "game/core/PoolManager.h"
#include "game/core/VfxSpawner.h"
#include "game/economy/CurrencyManager.h"
#include "game/enemies/ConfiguredEnemy.h"
#include "game/enemies/EnemyChaseBehavior.h"
#include "game/enemies/EnemySpineView.h"
#include "game/enemies/ObjectShooter.h"
#include "game/enemies/Projectile.h"
#include "game/hazards/CrateObstacle.h"
#include "game/hazards/Destroyable.h"
#include "game/hazards/DroneObstacle.h"
#include "game/hazards/ScalableSpikes.h"
#include "game/level/ObjectMover.h"
#include "game/level/ScrollService.h"
#include "game/pickups/AutoDespawnOffscreen.h"
#include "game/pickups/BurstMotion.h"
#include "game/pickups/CoinBurstPhysics.h"
#include "game/pickups/CurrencyPickup.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"
#include "game/pickups/TreasureChest.h"
#include "game/profile/PlayerData.h"
#include "game/run/GameplayManager.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
// Remembers what hit it.
struct Runner : Component, IPlayerController {
    std::string hits;
    bool dashing = false;
    void OnHit(const std::string& cause) override { hits += cause + " "; }
    bool IsDashing() const override { return dashing; }

    GameObject* SceneObject() const override { return gameObject; }
    Vec3 GetBodyCenter() const override { return gameObject->Position(); }
    PlayerState State() const override { return PlayerState::Running; }
    bool IsGrounded() const override { return true; }
    bool IsDownDashing() const override { return false; }
    bool IsRunOutActive() const override { return false; }
    bool IsInvincible() const override { return false; }
    bool IsShieldEnabled() const override { return false; }
    bool IsMagnetEnabled() const override { return false; }
    bool IsDoubleJumpEnabled() const override { return false; }
    bool IsAutoModeEnabled() const override { return false; }
    float GetMagnetYOffset() const override { return 0; }
    void SetInvincible(float) override { hits += "spared "; }
    void RemoveInvincibility() override {}
    void EnableDoubleJump(bool) override {}
    void EnableShield(bool, float) override {}
    void EnableMagnet(bool) override {}
    void EnableAutoMode(bool) override {}
    void ApplyMagnetSettings(float, float, LayerMask, float) override {}
    void Throw(Vec2) override {}
    void ForceIdle() override {}
    void StartRunOut(float, float) override {}
    void StopRunOut() override {}
    bool TryPrepareRunOutGrounding(Vec2, float, float) override { return false; }
};
COMPONENT(Runner)

struct WatchedWalk : Component, IEnemyVisualView {
    int stops = 0;
    void SetMoving(bool moving) override { stops += !moving; }
    void PlayShoot() override {}
    void PlayHit() override {}
    void PlayDeath() override {}
};
COMPONENT(WatchedWalk)

// A player at the origin, 1 wide and 1.7 high, and items that come towards it.
struct Road {
    Runner* player;
    PoolManager* pools;
    Road() {
        static bool loaded = (Assets::LoadText(R"(
            test-coin-type: CoinTypeSO { id: coin  amount: 2 }
            test-coin { CurrencyPickup { currencyType: test-coin-type }  CircleCollider { radius: 0.5 }  @face { SpriteRenderer } }
            test-animated { CurrencyPickup  Animator { controller: test-states }  CircleCollider }
            test-states: AnimatorController { parameters: [{ name: Disappear }]  states: [{ name: Idle } { name: Gone  clip { length: 0.1 }  onExit: DestroyOnExit }]
                                              transitions: [{ to: Gone  when: Disappear } { from: Gone  to: Idle  atEnd }] }
            test-spikes { InstantDeathObstacle  ScalableSpikes { spikeCount: 3  spikeVariants: [square] }  BoxCollider }
            test-hole { HoleObstacle  BoxCollider }
            test-crate { CrateBonusObstacle { lootConfig: test-loot }  BoxCollider { size: [1 1] }  @face {} }
            test-trap { CrateTrapObstacle  BoxCollider { size: [1 1] } }
            test-bullet { Projectile }
            test-ball { Body }
            test-enemy { ConfiguredEnemy { config: EnemyConfigSO { patrolSpeed: 2 }  lootConfig: test-loot }  BoxCollider { size: [1 1] }
                         EnemyPatrolBehavior { path: [[-1 0] [1 0]] } }
            test-hunter: test-enemy { WatchedWalk  EnemyChaseBehavior }
            test-stalker { WatchedWalk  EnemyChaseBehavior }
            test-snake: SkeletonData { bones { body {} }  animations { idle { length: 1 } } }
            test-worm: test-snake {}
            test-masked { EnemySpineView { skeletonContainer: @figure  skeletonData: test-snake  animationConfig: EnemyAnimationConfigSO {} }
                          EnemyFacingState  @figure { SkeletonRenderer { data: test-worm } } }
            test-shot { Projectile  Body  BoxCollider { size: [0.2 0.2] } }
            test-fan: ShootingConfigSO { projectilePrefab: test-shot  initialDelay: 0.2  shootInterval: 1  projectileSpeed: 4  targetPlayer: no
                                         pattern: Spread  projectilesPerShot: 3 }
            test-ring: test-fan { projectilesPerShot: 4  spreadAngle: 360 }
            test-bow: test-fan { projectilePrefab: test-ball  pattern: Straight  fixedDirection: [0 1] }
            test-mine: test-fan { pattern: Homing  projectileSpeed: 0  targetPlayer: yes }
            test-missile: test-mine { projectileSpeed: 4  homingStrength: 60 }
            test-cannonball: test-shot { scale: [3 3]  Projectile { lifetime: 1 } }
            test-flash { ParticleSystem }
            test-flashing-jar { Destroyable { destroyVfxPrefab: test-flash  vfxDuration: 0.5 } }
            test-flashing-chest { TreasureChest { rarity: ChestRaritySO { openVfxPrefab: test-flash  anticipationShakeDuration: 0 }  vfxDuration: 0.5 } }
            test-flashing-shot: test-shot { Projectile { hitVfxPrefab: test-flash  hitVfxDuration: 0.5 } }
            test-flashing-gun: test-fan { muzzleVfxPrefab: test-flash  muzzleVfxDuration: 0.5 }
            test-loot: ItemBurstConfigSO { items: [{ prefab: test-coin  count: 5 } { prefab: test-coin  count: 3 }] }
            test-single: ItemBurstConfigSO { items: [{ prefab: test-coin  count: 1 }] }
            test-kept: test-single { destroyOffscreen: no }
            test-splinter { SpriteRenderer }
            test-splinters: ItemBurstConfigSO { items: [{ prefab: test-splinter  count: 3 }] }
            test-purse { LevelItemGroup  @coin: test-coin { position: [0 1] } }
            test-dropping-jar { Destroyable  DeathLootDropper { lootConfig: test-loot  autoDropOnDisable } }
            test-sinking-jar { Destroyable { destroyDelay: 0.5 } }
        )", "items.txt"), true);
        (void)loaded;
        pools = (new GameObject("pools"))->AddComponent<PoolManager>();
        auto* o = new GameObject("Player");
        o->tag = "Player";
        o->AddComponent<Body>();
        o->AddComponent<BoxCollider>()->size = {1, 1.7f};
        player = o->AddComponent<Runner>();
    }
    GameObject* Put(const char* name, Vec3 at) { return pools->Get(Assets::Find<Template>(name), at); }
};

struct Till : Thing {
    int coins = 0, spawned = 0;
    Till() { CurrencyPickup::OnCurrencyCollected.Add(this, &Till::Take); CurrencyPickup::OnCoinSpawned.Add(this, &Till::Count); }
    void Take(CurrencyPickup* p, GameObject*) { coins += p->currencyType->amount; }
    void Count(int amount) { spawned += amount; }
};
}

TEST("a wallet never goes below nothing, announces each change and pays only what it has") {
    struct Listener : Thing {
        std::string heard;
        void Changed(const std::string& id, int value) { heard += id + "=" + std::to_string(value) + " "; }
        void Collected(const std::string& id, int amount) { heard += id + "+" + std::to_string(amount) + " "; }
    } listener;
    CurrencyManager wallet;
    wallet.OnCurrencyChanged.Add(&listener, &Listener::Changed);
    wallet.OnCurrencyCollected.Add(&listener, &Listener::Collected);
    wallet.AddCurrency("coin", 7);
    wallet.AddCurrency("COIN", 0);
    wallet.AddCurrency("", 5);
    wallet.SetCurrency("gem", -3);
    CHECK(!wallet.TrySpend("coin", 10) && wallet.TrySpend("coin", 0));
    wallet.AddCurrency("coin", -10);
    wallet.AddCurrency("shard", 3);
    CHECK_EQUAL(listener.heard, "coin=7 coin+7 coin=0 shard=3 shard+3 ");
    wallet.SetCoins(2147483000);
    wallet.AddCoins(2000000000);
    CHECK_EQUAL(wallet.GetCurrency("Coin"), 2147483647);
    wallet.Reset();
    wallet.LoadFromEntries({{"COIN", 5}, {"coin", 8}, {"", 9}, {"gem", -1}});
    CHECK_EQUAL(wallet.GetAllCurrencyEntries().size(), 2u);
    CHECK_EQUAL(wallet.Coins(), 8);
}

TEST("a coin is taken once, fades upwards and goes back to its pool as new") {
    Road road;
    Till till;
    auto* coin = road.Put("test-coin", {0.9f, 0});
    auto* other = road.Put("test-coin", {5, 0});
    CHECK_EQUAL(till.spawned, 4);
    Wait(0.2);
    CHECK_EQUAL(till.coins, 2);
    CHECK(coin->Position().y > 0.5f && coin->FindChild("face")->GetComponent<SpriteRenderer>()->color.a < 0.6f);
    Wait(0.5);
    CHECK(!coin->ActiveSelf() && other->ActiveSelf());
    auto* again = road.Put("test-coin", {-5, 0});
    CHECK(again == coin);
    CHECK_NEAR(coin->FindChild("face")->GetComponent<SpriteRenderer>()->color.a, 1, 0.01);
    CHECK_EQUAL(till.coins, 2);
}

TEST("a coin inside another item is there again at the item's next use") {
    Road road;
    for (int use = 0; use < 2; use++) {
        auto* purse = road.Put("test-purse", {9, 0});
        auto coin = purse->GetComponentInChildren<CurrencyPickup>();
        CHECK(coin && coin->gameObject->Position() == Vec3(9, 1));
        coin->Collect(road.player->gameObject);
        Wait(1);
        CHECK(!coin->gameObject->ActiveSelf());
        road.pools->Return(purse);
    }
}

TEST("a pickup's animator restarts with each use, and can return it to the pool") {
    Road road;
    auto* item = road.Put("test-animated", {4, 1});
    auto animator = item->GetComponent<Animator>();
    animator->Set("Disappear", 1);
    animator->Advance(0);
    CHECK_EQUAL(animator->StateName(), "Gone");
    Wait(0.2);
    CHECK(!item->ActiveSelf());
    animator->Set("Disappear", 1);
    CHECK(road.Put("test-animated", {7, 1}) == item);
    Wait(0.2);
    CHECK(item->ActiveSelf());
    CHECK_EQUAL(animator->StateName(), "Idle");
    CHECK_EQUAL(item->Position(), Vec3(7, 1, 0));
}

TEST("a magnet pulls a coin to the player, who takes it") {
    Road road;
    Till till;
    auto* coin = road.Put("test-coin", {5, 3});
    coin->GetComponent<IMagnetizable>()->StartMagnet(road.player->gameObject, 20);
    Wait(0.1);
    CHECK_NEAR(Length(coin->Position()), 3.83, 0.6);
    Wait(0.3);
    CHECK_EQUAL(till.coins, 2);
}

TEST("a coin on a path of its own leaves it for good when a magnet pulls it or the player takes it") {
    Road road;
    ObjectMovement upAndDown;
    upAndDown.linearPointB = {0, 3};
    auto put = [&](Vec3 at) {
        GameObject* coin = road.Put("test-coin", at);
        coin->GetOrAddComponent<ObjectMover>()->Initialize(upAndDown);
        return coin;
    };
    auto* coin = put({5, 0});
    Wait(0.5);
    CHECK_NEAR(coin->Position().y, 1, 0.1);
    coin->GetComponent<IMagnetizable>()->StartMagnet(road.player->gameObject, 5);
    Wait(0.3);
    coin->GetComponent<CurrencyPickup>()->StopMagnet();
    Vec3 released = coin->Position();
    Wait(0.3);
    CHECK(released.x < 4 && coin->Position() == released);

    coin = put({9, 0});
    coin->GetComponent<CurrencyPickup>()->Collect(road.player->gameObject);
    Wait(0.4);
    CHECK(coin->Position().y > 2);                        // it floats up faster than its path would take it
}

TEST("a thrown item flies, bounces, fades and ends") {
    Road road;
    auto* ground = new GameObject("ground");
    ground->SetPosition({20, -1});
    ground->AddComponent<BoxCollider>()->size = {40, 2};
    auto* item = road.Put("test-coin", {20, 1});
    auto pickup = item->GetComponent<CurrencyPickup>();
    pickup->InitBurst({0, 10}, 90);
    float top = 0;
    SecondsUntil([&] { top = std::max(top, item->Position().y); return false; }, 2);
    CHECK_NEAR(top, 2.7, 0.2);
    CHECK_NEAR(item->Position().y, 0.01, 0.05);           // at rest, not through the ground
    CHECK(pickup->IsInBurstMotion());
    Wait(2.2);
    CHECK(!item->ActiveSelf());
}

TEST("a thrown item that takes no time to grow has its full size") {
    Road road;
    BurstMotionConfigSO atOnce;
    atOnce.scaleAnimDuration = 0;
    auto* item = road.Put("test-coin", {20, 1});
    item->GetComponent<CurrencyPickup>()->InitBurst(&atOnce, {}, 0);
    Frames(2);
    CHECK_EQUAL(item->LocalScale().x, 1);
}

TEST("loot that a magnet lets go falls where it is, and moves on with the road") {
    Road road;
    constexpr float Speed = 10;
    (new GameObject("scroll"))->AddComponent<ScrollService>()->Initialize(Speed);
    auto* item = road.Put("test-coin", {20, 5});
    auto pickup = item->GetComponent<CurrencyPickup>();
    pickup->InitBurst({}, 0);
    pickup->StartMagnet(road.player->gameObject, 15);
    Wait(0.5);
    pickup->StopMagnet();
    const Vec3 released = item->Position();
    Wait(0.25);
    CHECK(released.x < 14);
    CHECK_NEAR(item->Position().x, released.x - 0.25f * Speed, 0.01);
    CHECK(item->Position().y < released.y);
}

TEST("coins of a burst that were collected stay where they are placed next") {
    Road road;
    (new GameObject("run"))->AddComponent<GameplayManager>()->RegisterPlayer(road.player);
    for (double pause : {0., 1.}) {                       // the burst's magnet starts after 0.8 seconds
        GameObject* coin = ItemBurstSpawner::Spawn(Assets::Find<ItemBurstConfigSO>("test-single"), {30, 20}).front().get();
        coin->GetComponent<CurrencyPickup>()->ReturnToPool();
        Wait(pause);
        CHECK(road.Put("test-coin", {20, 0}) == coin);
        Wait(1);
        CHECK_EQUAL(coin->Position(), Vec3(20, 0, 0));
        coin->GetComponent<CurrencyPickup>()->ReturnToPool();
    }
}

TEST("loot that touches the player before it can be collected is collected as soon as it can") {
    Road road;
    Till till;
    BurstMotionConfigSO slow;
    slow.gravity = 0;
    slow.collectDelay = 0.5f;
    road.Put("test-coin", {})->GetComponent<CurrencyPickup>()->InitBurst(&slow, {}, 0);
    Wait(0.3);
    CHECK_EQUAL(till.coins, 0);
    Wait(0.4);
    CHECK_EQUAL(till.coins, 2);
}

TEST("an item with a body is thrown, and its body is as it was before, also when it was thrown twice") {
    GameObject* item = new GameObject("item");
    auto* body = item->AddComponent<Body>();
    body->gravityScale = 3;
    auto* burst = item->AddComponent<CoinBurstPhysics>();
    for (int i = 0; i < 2; i++) {
        burst->Activate(body, {0, 5}, 0, 0.5f, 1, 0, 0);
        Wait(0.2);
    }
    CHECK(body->type == BodyType::Dynamic && body->Position().y > 1);
    Wait(0.5);
    CHECK(body->type == BodyType::Kinematic);
    CHECK_EQUAL(body->gravityScale, 3);
    CHECK_EQUAL(body->velocity.y, 0);
    Destroy(item);
}

TEST("hazards hurt whoever touches them, crates only break under a dash") {
    Road road;
    road.Put("test-spikes", {0, -1});
    Wait(0.1);
    CHECK_EQUAL(road.player->hits, "instant_death ");
    road.pools->ReturnAll(Assets::Find<Template>("test-spikes"));
    road.Put("test-hole", {0, 0});
    Wait(0.1);
    CHECK_EQUAL(road.player->hits, "instant_death spared ");
    road.player->hits.clear();

    auto* crate = road.Put("test-crate", {0, 0});
    const GameObject* face = crate->FindChild("face");
    Wait(0.1);
    CHECK(crate->Alive());
    CHECK(face->LocalRotation().AngleZ() < -5);           // it rattles
    Wait(1);
    CHECK_NEAR(face->LocalRotation().AngleZ(), 0, 0.01);
    road.player->dashing = true;                          // late, but still inside it
    Frames(2);
    CHECK_EQUAL(road.pools->GetInUseCount(Assets::Find<Template>("test-crate")), 0);
    road.Put("test-crate", {0, 0});
    road.Put("test-trap", {0, 0});
    Frames(2);
    CHECK_EQUAL(road.player->hits, "crate_trap ");
    CHECK_EQUAL(road.pools->GetInUseCount(Assets::Find<Template>("test-crate")), 0);
    CHECK_EQUAL(road.pools->GetTotalCreated(Assets::Find<Template>("test-coin")), 16);
}

TEST("a drone flies its round and shoots at the player") {
    Road road;
    auto* points = new GameObject("points");
    auto* drone = (new GameObject("drone"))->AddComponent<DroneObstacle>();
    drone->shootPoint = drone->gameObject;
    drone->bulletPrefab = Assets::Find<Template>("test-bullet");
    for (float x : {5.f, 6.f}) {
        drone->patrolPoints.push_back(new GameObject("point", points));
        drone->patrolPoints.back()->SetPosition({x, 0});
    }
    drone->gameObject->SetPosition({5, 0});
    Wait(0.3);
    CHECK_NEAR(drone->gameObject->Position().x, 5.6, 0.1);
    Wait(0.7);
    CHECK_NEAR(drone->gameObject->Position().x, 5, 0.25);   // there and back at 2 units per second
    CHECK(!FindObject("test-bullet"));
    Wait(1.1);
    auto bullet = FindObject("test-bullet");
    CHECK(bullet && bullet->GetComponent<Projectile>()->Velocity().x < -7.9f);
    drone->bulletPrefab = Assets::Find<Template>("test-ball");
    Wait(2);
    bullet = FindObject("test-ball");
    CHECK(bullet && bullet->GetComponent<Body>()->velocity.x < -7.9f);

    drone->gameObject->SetActive(false);                  // as in its pool
    drone->gameObject->SetPosition({5.5f, 0});
    drone->gameObject->SetActive(true);
    Wait(0.2);
    CHECK_NEAR(drone->gameObject->Position().x, 5.1, 0.1);   // to the first point again
}

TEST("an enemy hurts whoever touches it, is beaten by a dash, and dies once") {
    struct Count : Thing { int killed = 0; void Add() { killed++; } } count;
    Road road;
    EnemyBase::OnAnyEnemyKilled.Add(&count, &Count::Add);
    auto* object = road.Put("test-enemy", {0, 0});
    auto enemy = object->GetComponent<EnemyBase>();
    Wait(0.1);
    CHECK_EQUAL(road.player->hits, "enemy ");
    CHECK(!enemy->IsDead() && count.killed == 0);

    object->SetPosition({20, 0});
    Wait(0.1);
    road.player->dashing = true;
    object->SetPosition({0, 0});
    Wait(0.1);
    CHECK(enemy->IsDead());
    CHECK(!object->ActiveSelf());
    CHECK_EQUAL(road.player->hits, "enemy ");
    enemy->OnHitByFirewall();
    CHECK_EQUAL(count.killed, 1);

    road.player->dashing = false;
    CHECK(road.Put("test-enemy", {0, 0}) == object);
    Wait(0.1);
    CHECK(!enemy->IsDead());
    road.player->dashing = true;                          // too late for his heart
    Wait(0.1);
    CHECK(enemy->IsDead());
}

TEST("damage reduces an enemy's health; an invulnerable one is still defeated by what defeats every enemy") {
    Road road;
    auto put = [&] { return road.Put("test-enemy", {30, 0})->GetComponent<EnemyBase>(); };
    auto frail = put();
    CHECK(frail->TakeDamage(0, KillSource::Generic) && frail->IsDead());

    auto tough = put();
    tough->maxHealth = 3;
    tough->ResetState();
    CHECK(!tough->TakeDamage(2, KillSource::Projectile));
    CHECK_EQUAL(tough->CurrentHealth(), 1);
    CHECK(tough->TakeDamage(5, KillSource::Projectile) && tough->CurrentHealth() == 0);

    auto armoured = put();
    armoured->invulnerable = true;
    CHECK(!armoured->TakeDamage(9, KillSource::Projectile));
    armoured->destroyableByShockwave = false;
    armoured->OnShockwaveHit();
    CHECK(!armoured->IsDead());
    armoured->destroyableByShockwave = true;
    armoured->OnShockwaveHit();
    CHECK(armoured->IsDead());
}

TEST("an enemy patrols where it was placed, looks where it goes, and restarts its patrol when placed elsewhere") {
    Road road;
    auto* enemy = road.Put("test-enemy", {30, 0});
    auto facing = enemy->GetComponent<EnemyFacingState>();
    Wait(0.3);
    CHECK_NEAR(enemy->Position().x, 29.4, 0.1);
    CHECK(!facing->IsFacingRight());
    Wait(0.7);
    CHECK_NEAR(enemy->Position().x, 30, 0.15);
    CHECK(facing->IsFacingRight());
    road.pools->Return(enemy);
    CHECK(road.Put("test-enemy", {50, 0}) == enemy);
    CHECK(!facing->IsFacingRight());
    Wait(0.3);
    CHECK_NEAR(enemy->Position().x, 49.4, 0.1);

    auto patrol = enemy->GetComponent<EnemyPatrolBehavior>();
    road.pools->Return(enemy);
    road.Put("test-enemy", {50, 0});
    patrol->SetPatrolStartIndex(1);                       // of its own path
    Wait(0.3);
    CHECK_NEAR(enemy->Position().x, 50.6, 0.1);

    patrol->SetPatrolPoints({{49, 0}, {60, 0}});
    patrol->SetPatrolStartIndex(1);
    CHECK(facing->IsFacingRight());
    patrol->SetPatrolStartIndex(7);                       // past the end: the first one
    CHECK(!facing->IsFacingRight());
    facing->SetFacingRight(true);
    enemy->SetActive(false);
    enemy->SetActive(true);
    CHECK(facing->IsFacingRight());
    Frames(1);
    CHECK_EQUAL(patrol->Points()[0].x, 49.f);
}

TEST("an enemy has the skeleton that its view names, also when its pool gives it out again") {
    Road road;
    for (int use = 0; use < 2; use++) {
        auto* enemy = road.Put("test-masked", {30, 0});
        Wait(0.1);
        CHECK_EQUAL(enemy->GetComponentInChildren<SkeletonRenderer>()->skeleton.Data()->name, "test-snake");
        road.pools->Return(enemy);
    }
}

TEST("an enemy that may not chase keeps walking its patrol, and stands still without one") {
    Road road;
    auto* enemy = road.Put("test-hunter", {30, 0});
    auto view = enemy->GetComponent<WatchedWalk>();
    Wait(0.1);
    view->stops = 0;
    Wait(0.3);
    CHECK_EQUAL(view->stops, 0);
    CHECK(enemy->Position().x < 29.4f);
    auto alone = road.Put("test-stalker", {30, 0})->GetComponent<WatchedWalk>();
    Wait(0.1);
    CHECK(alone->stops > 0);
}

TEST("a shooter waits, fires a fan or a ring, and its timer stops while it may not shoot") {
    struct Shots : Thing {
        std::vector<Ref<GameObject>> all;
        void Add(GameObject* shot) { all.push_back(shot); }
    };
    for (auto [config, angles] : {std::pair{"test-fan", std::vector{165.f, 180.f, -165.f}}, {"test-ring", {0.f, 90.f, 180.f, -90.f}}}) {
        Road road;
        Shots shots;
        auto* shooter = (new GameObject("shooter"))->AddComponent<ObjectShooter>();
        shooter->gameObject->SetPosition({20, 5});
        shooter->shootPoint = shooter->gameObject;
        shooter->OnProjectileSpawned.Add(&shots, &Shots::Add);
        shooter->SetConfig(Assets::Find<ShootingConfigSO>(config));
        shooter->ShootingEnabled = false;
        Wait(0.5);
        shooter->ShootingEnabled = true;
        Wait(0.1);
        CHECK(shots.all.empty());
        Wait(0.2);
        CHECK_EQUAL(shots.all.size(), angles.size());
        for (size_t i = 0; i < shots.all.size(); i++) {
            Vec2 velocity = shots.all[i]->GetComponent<Projectile>()->Velocity();
            CHECK_NEAR(Length(velocity), 4, 0.01);
            CHECK_NEAR(std::cos(std::atan2(velocity.y, velocity.x) - angles[i] * DegToRad), 1, 0.001);
        }
    }
}

TEST("an enemy that shoots to one side only asks whatever knows where it looks") {
    struct Head : Component, IFacingProvider {
        bool right = false;
        bool IsFacingRight() const override { return right; }
    };
    auto* turret = new GameObject("turret");
    auto* shooter = turret->AddComponent<ObjectShooter>();
    turret->AddComponent<WatchedWalk>();
    turret->AddComponent<EnemyShooterBehavior>()->SetFacingShootMode(ShootingFacingMode::OnlyWhenFacingRight);
    auto* head = turret->AddComponent<Head>();
    for (bool right : {true, false, true}) {
        head->right = right;
        Frames(1);
        CHECK_EQUAL(shooter->ShootingEnabled, right);
    }
    turret->GetComponent<EnemyShooterBehavior>()->SetFacingShootMode(ShootingFacingMode::Always);
    shooter->ShootingEnabled = false;                     // by other code
    Frames(1);
    CHECK(!shooter->ShootingEnabled);
}

TEST("a shot hurts the player once and is gone") {
    Road road;
    auto* shot = road.Put("test-shot", {2, 0});
    shot->GetComponent<Projectile>()->Launch({-8, 0});
    Wait(0.5);
    CHECK_EQUAL(road.player->hits, "projectile ");
    CHECK(!shot->ActiveSelf());
}

TEST("a shot may lie still, and may be large. Sent elsewhere, it no longer follows the player") {
    Road road;
    (new GameObject("run"))->AddComponent<GameplayManager>()->RegisterPlayer(road.player);
    auto* shooter = (new GameObject("shooter"))->AddComponent<ObjectShooter>();
    shooter->gameObject->SetPosition({20, 5});
    shooter->SetConfig(Assets::Find<ShootingConfigSO>("test-mine"));
    shooter->ForceShoot();
    GameObject* shot = FindObject("test-shot");
    CHECK(shot);
    if (!shot) return;
    auto flight = shot->GetComponent<Projectile>();
    flight->Launch({1, 0}, *Assets::Find<ShootingConfigSO>("test-missile"));
    Wait(0.1);
    CHECK(flight->Velocity().x < 0);
    flight->Launch({4, 0});
    Wait(0.1);
    CHECK_EQUAL(flight->Velocity().x, 4.f);

    GameObject* ball = road.Put("test-cannonball", {20, 9});
    Wait(0.875);
    CHECK_NEAR(ball->LocalScale().x, 3 * 0.125 / 0.2, 0.01);

    shooter->SetConfig(Assets::Find<ShootingConfigSO>("test-bow"));
    shooter->ForceShoot();
    GameObject* arrow = FindObject("test-ball");          // only a body
    CHECK_NEAR(arrow ? arrow->Rotation().AngleZ() : 0, 90, 0.1);
}

TEST("an effect takes as long as its author says") {
    Road road;
    std::function<void()> effects[] = {
        [&] { road.Put("test-flashing-jar", {9, 0})->GetComponent<Destroyable>()->Destroy(); },
        [&] { road.Put("test-flashing-chest", {9, 0})->GetComponent<TreasureChest>()->OpenChest(nullptr); },
        [&] { road.Put("test-flashing-shot", {}); },
        [&] {
            auto* shooter = (new GameObject("shooter"))->AddComponent<ObjectShooter>();
            shooter->SetConfig(Assets::Find<ShootingConfigSO>("test-flashing-gun"));
            shooter->ForceShoot();
        }};
    for (auto& play : effects) {
        play();
        Wait(0.4);
        CHECK(FindObject("test-flash"));
        Wait(0.2);
        CHECK(!FindObject("test-flash"));
    }
    PlayEffect(Assets::Find<Template>("test-flash"), Vec3(), 0);
    Wait(0.2);
    CHECK(FindObject("test-flash"));                      // it stays
}

TEST("a strip of spikes has the length it was given, and its own again after a reuse") {
    Road road;
    auto* strip = road.Put("test-spikes", {50, 0});
    auto spikes = strip->GetComponent<ScalableSpikes>();
    auto shown = [&] { int n = 0; for (auto* c : strip->FindChild("Spikes")->Children()) n += c->ActiveSelf(); return n; };
    for (auto [count, expected, width] : {std::tuple{5, 5, 4.f}, {1, 1, 1.f}, {-5, 1, 1.f}, {3, 3, 2.f}}) {
        spikes->SetSpikeCount(count);
        CHECK_EQUAL(shown(), expected);
        CHECK_NEAR(strip->GetComponent<BoxCollider>()->size.x, width, 1e-4);
    }
    spikes->SetSpikeCount(7);
    GameObject* last = strip->FindChild("Spikes")->Children().back();
    last->GetComponent<SpriteRenderer>()->color = {1, 0, 0};   // by a level's theme
    road.pools->Return(strip);
    CHECK(road.Put("test-spikes", {50, 0}) == strip);
    CHECK_EQUAL(shown(), 3);
    spikes->SetSpikeCount(7);
    CHECK_EQUAL(last->GetComponent<SpriteRenderer>()->color, Color());
}

TEST("a burst of loot rounds its counts half to even") {
    Road road;
    CHECK_EQUAL(ItemBurstSpawner::Spawn(Assets::Find<ItemBurstConfigSO>("test-loot"), {50, 0}, 1.5f).size(), 12u);
    CHECK_EQUAL(ItemBurstSpawner::Spawn(Assets::Find<ItemBurstConfigSO>("test-loot"), {50, 0}, 0.1f).size(), 0u);
}

TEST("a burst can throw things that are no pickups, and their pool gets them back") {
    Road road;
    for (int i = 0; i < 2; i++) {
        ItemBurstSpawner::Spawn(Assets::Find<ItemBurstConfigSO>("test-splinters"), {50, 0});
        Wait(4.2);
    }
    CHECK_EQUAL(road.pools->GetTotalCreated(Assets::Find<Template>("test-splinter")), 3);
}

TEST("loot may stay off the screen, also when its pool has lent it to other bursts before") {
    Road road;
    for (auto [burst, leaves] : {std::pair{"test-single", true}, {"test-kept", false}, {"test-single", true}}) {
        GameObject* coin = ItemBurstSpawner::Spawn(Assets::Find<ItemBurstConfigSO>(burst), {30, 20}).front().get();
        CHECK_EQUAL(coin->GetComponent<AutoDespawnOffscreen>()->Enabled(), leaves);
        coin->GetComponent<CurrencyPickup>()->ReturnToPool();
    }
}

TEST("what drops its loot when it is switched off doesn't drop any while its pool is filled") {
    Road road;
    auto jar = Assets::Find<Template>("test-dropping-jar"), coin = Assets::Find<Template>("test-coin");
    road.pools->Prewarm(jar, 2);
    CHECK_EQUAL(road.pools->GetInUseCount(coin), 0);
    GameObject* placed = road.pools->Get(jar, {9, 0});
    Frames(2);
    placed->SetActive(false);
    CHECK_EQUAL(road.pools->GetInUseCount(coin), 8);
}

TEST("what breaks slowly isn't destroyed at its next use") {
    Road road;
    Ref<GameObject> jar = road.Put("test-sinking-jar", {9, 0});
    jar->GetComponent<Destroyable>()->Destroy();
    Wait(0.2);
    road.pools->Return(jar.get());
    CHECK(road.Put("test-sinking-jar", {9, 0}) == jar);
    Wait(0.5);
    CHECK(jar && jar->ActiveSelf());
}

TEST("a chest that was switched off and on can be opened again") {
    Road road;
    auto* chest = road.Put("test-flashing-chest", {9, 0});
    auto lock = chest->GetComponent<TreasureChest>();
    for (int use = 0; use < 2; use++) {
        CHECK(!lock->IsOpen());
        lock->Collect(road.player->gameObject);
        CHECK(Happens([&] { return lock->IsOpen(); }, 1));
        chest->SetActive(false);
        chest->SetActive(true);
    }
}

TEST("an item that was visible and has left the screen returns to its pool") {
    Road road;
    auto* camera = new GameObject("camera");
    camera->SetPosition({0, 0, -10});
    camera->AddComponent<Camera>();
    auto* seen = road.Put("test-coin", {0, 3});
    auto* unseen = road.Put("test-coin", {-50, 3});
    for (auto* o : {seen, unseen}) o->AddComponent<AutoDespawnOffscreen>()->minAliveTime = 0.5f;
    Wait(0.1);
    seen->SetPosition({-50, 3});
    Wait(0.3);
    CHECK(seen->ActiveSelf());
    Wait(0.6);
    CHECK(!seen->ActiveSelf() && unseen->ActiveSelf());
}
