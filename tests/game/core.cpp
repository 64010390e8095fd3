// Logger, service locator, event buses, pools and the time service.
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/scene/world.h"
#include "game/core/EventBus.h"
#include "game/core/GameplayEventBus.h"
#include "game/core/LevelItemBase.h"
#include "game/core/Logger.h"
#include "game/core/PlayerEvents.h"
#include "game/core/PoolExtensions.h"
#include "game/core/PoolManager.h"
#include "game/core/ServiceLocator.h"
#include "game/core/TimeManager.h"
#include "game/core/VfxSpawner.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <thread>

namespace {
struct LoggerCatcher : LogCatcher {
    ~LoggerCatcher() {
        Logger::CurrentLevel = Logger::LogLevel::Error;
        Logger::EnableAllTags();
    }
};

struct Ear : Thing {
    std::string heard;
    SubscriptionToken token;
    void OnPet(const PlayerEvents::PlayerPetChangedEvent& e) { heard += e.PetName + " "; }
    void OnAny(const IPlayerEvent&) { heard += "any "; }
    void Fail(const PlayerEvents::PlayerPetChangedEvent&) { throw std::runtime_error("fails on purpose"); }
    void EndOthers(const PlayerEvents::PlayerPetChangedEvent&) { token.Dispose(); }
};

// Records the pool's calls, and may take other objects from it inside them.
struct Item : LevelItemBase, IPoolable {
    static inline std::string told;
    Ref<const Template> takes;
    void OnSpawn() override { told += "spawn "; if (takes && PoolManager::Instance) PoolManager::Instance->Get(takes.get()); }
    void OnDespawn() override { told += "despawn "; }
    void ResetState() override { told += "reset "; }
};
COMPONENT(Item)
struct PlainItem : LevelItemBase { void OnSpawn() override { Item::told += "plain "; } };
COMPONENT(PlainItem)

struct HastyItem : Component, IPoolable {                 // returns itself to the pool inside such a call
    static inline std::string when;
    void GiveBack(const char* now) { if (when == now) PoolManager::Instance->Return(gameObject); }
    void OnEnable() override { GiveBack("enable"); }
    void OnSpawn() override { GiveBack("spawn"); }
    void OnDespawn() override { GiveBack("despawn"); }
};
COMPONENT(HastyItem)

struct FailingItem : Component, IPoolable {
    void OnSpawn() override { throw std::runtime_error("spawn fails on purpose"); }
    void OnDespawn() override {}
};
COMPONENT(FailingItem)

// Sets some of its values once it is created.
struct Lamp : Component {
    int watts = 40, chosen = 0;
    std::string label = "lamp";
    std::vector<Vec2> route;
    Ref<GameObject> bulb;
    int hours = 0;
    void Awake() override { chosen = 3; }
    void Describe(Fields& f) { FIELDS(watts, chosen, label, route, bulb); SHOW(hours); }
};
COMPONENT(Lamp)

const Template* PoolTemplate(const char* name) {
    static bool loaded = (Assets::LoadText(R"(
        pool-item { scale: 2  Item }  pool-plain { PlainItem }  pool-lamp { tag: Lamp  Lamp { watts: 60  route: [[1 2]] }  @bulb { position: [0 1]  SpriteRenderer { color: #ffff00 } } }  pool-failing { FailingItem  Item }
        pool-hasty { HastyItem }
        pool-sparks { scale: 2  ParticleSystem { loop: no  startDelay: 0.5  duration: 1  lifetime: 2 } })", "pools.txt"), true);
    (void)loaded;
    return Assets::Find<Template>(name);
}
}

TEST("log lines: format, threshold and tags") {
    LoggerCatcher log;
    auto here = Logger::Here::current();
    Logger::LogError("[Preloader] broken", Tags::System);
    CHECK_EQUAL(log.said, "[ERROR][SYSTEM] [Preloader] broken (core.cpp:" + std::to_string(here.line() + 1) + "::Run)\n");
    log.said.clear();
    Logger::LogWarning("dropped");
    Logger::CurrentLevel = Logger::LogLevel::Debug;
    Logger::SetEnabledTags({"UI"});
    for (auto* tag : {"PLAYER", "UI", "ui", ""}) Logger::LogInfo("info", tag);
    Logger::LogWarning("warned");
    Logger::DisableTag("UI");
    Logger::LogInfo("again", "PLAYER");
    auto starts = [&](const char* text) { return log.said.find(text) != log.said.npos; };
    CHECK_EQUAL(std::count(log.said.begin(), log.said.end(), '\n'), 3);
    CHECK(starts("[INFO][UI] info ("));
    CHECK(starts("[WARN] warned ("));
    CHECK(starts("[INFO][PLAYER] again ("));
}

NATIVE_TEST("other threads may log: their lines appear whole, with the next frame") {
    LoggerCatcher log;
    int before = LogErrorCount();
    std::vector<std::thread> workers;
    for (int i = 0; i < 4; i++) workers.emplace_back([] {
        for (int n = 0; n < 10; n++) { Logger::LogError("saved badly", Tags::System); Logger::LogInfo("dropped"); LogError("a plain line"); }
    });
    for (auto& worker : workers) worker.join();
    CHECK(log.said.empty() && LogErrorCount() == before);
    Frames(1);
    CHECK_EQUAL(LogErrorCount(), before + 80);
    std::istringstream lines(log.said);
    for (std::string line; std::getline(lines, line);) CHECK(line == "a plain line" || line.starts_with("[ERROR][SYSTEM] saved badly (core.cpp:"));
}

TEST("services are found by their interface until they are gone") {
    LoggerCatcher log;
    CHECK(!ServiceLocator::Get<ITimeService>());
    auto* first = (new GameObject("time"))->AddComponent<TimeManager>();
    CHECK(ServiceLocator::Get<ITimeService>() == first && !ServiceLocator::Get<TimeManager>());
    auto* second = (new GameObject("time"))->AddComponent<TimeManager>();   // a duplicate destroys itself
    CHECK(!second->gameObject->Alive() && TimeManager::Instance == first);
    Destroy(first->gameObject);
    CHECK(!ServiceLocator::Get<ITimeService>() && !TimeManager::Instance);
    static int made = 0;
    made = 0;
    ServiceLocator::RegisterFactory<ITimeService>([]() -> ITimeService* { return made++ ? (new GameObject("late"))->AddComponent<TimeManager>() : nullptr; });
    CHECK(!ServiceLocator::Get<ITimeService>());
    CHECK(ServiceLocator::Get<ITimeService>() && ServiceLocator::Get<ITimeService>());
    CHECK_EQUAL(made, 2);
    ServiceLocator::Unregister<ITimeService>();
    std::string message;
    try { ServiceLocator::GetRequired<ITimeService>(); } catch (const std::exception& e) { message = e.what(); }
    CHECK_EQUAL(message, "[ServiceLocator] Required service not registered: ITimeService");
}

TEST("the event bus: one registration per handler, families, failures and changes while it delivers") {
    LoggerCatcher log;
    using PetChanged = PlayerEvents::PlayerPetChangedEvent;
    auto& bus = EventBus::Instance();
    bus.Clear();
    Ear a, b;
    bus.Subscribe(&a, &Ear::OnPet);
    auto again = bus.SubscribeWithToken(&a, &Ear::OnPet);
    bus.Subscribe(&b, &Ear::Fail);
    bus.Subscribe(&b, &Ear::EndOthers);
    b.token = bus.SubscribeWithToken(&b, &Ear::OnPet);
    bus.Subscribe(&b, &Ear::OnAny);
    bus.Publish(PetChanged{.PetName = "fox"});
    CHECK_EQUAL(a.heard, "fox ");
    CHECK_EQUAL(b.heard, "fox any ");                     // removed by an earlier handler, but still called this time
    CHECK(log.said.find("[EventBus] Handler exception (PlayerPetChangedEvent): fails on purpose") != log.said.npos);
    again.Dispose();
    bus.Publish(PetChanged{.PetName = "owl"});
    CHECK_EQUAL(a.heard, "fox ");
    CHECK_EQUAL(b.heard, "fox any any ");
    CHECK_EQUAL(bus.GetPublishCount<PetChanged>(), 2);
    CHECK_EQUAL(bus.GetSubscriberCount<PetChanged>(), 2);

    int sum = 0;
    auto lambda = bus.SubscribeWithToken<int>([&](const int& n) { sum += n; if (n < 3) bus.Publish(n + 1); });
    bus.Publish(1);
    CHECK_EQUAL(sum, 6);
    lambda = {};
    bus.Publish(1);
    CHECK_EQUAL(sum, 6);
    bus.Clear();
}

NATIVE_TEST("the event bus also publishes on another thread") {
    auto& bus = EventBus::Instance();
    std::promise<int> elsewhere;
    auto worker = bus.SubscribeWithToken<int>([&](const int& n) { elsewhere.set_value(n); });
    bus.PublishAsync(7);
    CHECK_EQUAL(elsewhere.get_future().get(), 7);
    bus.Clear();
}

TEST("a listener of the run that throws doesn't keep the others from getting the game's end") {
    LogCatcher log("on purpose");
    struct Hud : Thing {
        int ends = 0;
        void Fail() { throw std::runtime_error("hud fails on purpose"); }
        void End() { ends++; }
    } hud;
    GameplayEventBus events;
    events.OnGameOver.Add(&hud, &Hud::Fail);
    events.OnGameOver.Add(&hud, &Hud::End);
    events.RaiseGameOver();
    CHECK_EQUAL(hud.ends, 1);
    GameplayEventBus::LivesChangedArgs fall{2, 0, "collapse_caught"};
    CHECK(fall.Delta() == -2 && fall.Decreased());
}

TEST("a pool reuses an object in its initial state") {
    LogCatcher log("on purpose");
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    auto* source = PoolTemplate("pool-item");
    Item::told.clear();
    auto* parent = new GameObject("segment");
    auto* item = pools->Get(source, {3, 4}, Quat::Angle(90), parent);
    CHECK_EQUAL(Item::told, "reset spawn ");
    CHECK_EQUAL(item->Parent(), parent);
    CHECK(pools->IsPooled(item));
    CHECK_EQUAL(pools->GetPrefab(item), source);
    CHECK_EQUAL(pools->GetInUseCount(source), 1);
    item->SetLocalScale({9, 9, 9});
    pools->Return(item);
    pools->Return(item);                                  // twice does no harm
    CHECK_EQUAL(Item::told, "reset spawn despawn ");
    CHECK(!item->ActiveSelf() && item->Parent()->name == "[Pool] pool-item");
    CHECK_EQUAL(pools->GetStats().Text(), "Pools: 1, Available: 1, InUse: 0, Created: 1");
    CHECK(pools->Get(source, {5, 6}) == item);
    CHECK_NEAR(item->Position().x, 5, 1e-5);
    CHECK_NEAR(item->LocalScale().x, 2, 1e-5);

    Item::told.clear();
    CHECK(pools->Get(PoolTemplate("pool-plain")));
    CHECK_EQUAL(Item::told, "plain ");
    Item::told.clear();
    CHECK(pools->Get(PoolTemplate("pool-failing")));      // the other components still get the call
    CHECK_EQUAL(Item::told, "reset spawn ");
}

TEST("a reused object is in its initial state, whatever changed while it was in use") {
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    for (bool prewarmed : {false, true}) {
        auto* source = PoolTemplate("pool-lamp");
        pools->Clear(source);
        if (prewarmed) pools->Prewarm(source, 1);
        auto* o = pools->Get(source);
        Lamp* lamp = o->GetComponent<Lamp>();
        GameObject* bulb = o->FindChild("bulb");
        SpriteRenderer* face = bulb->GetComponent<SpriteRenderer>();

        o->tag = "Broken";
        o->SetLayerRecursively(5);
        lamp->watts = lamp->chosen = lamp->hours = 9;
        lamp->label = "a label too long to be kept inside a string";
        lamp->route = {{7, 7}, {8, 8}};
        lamp->bulb = o;
        lamp->SetEnabled(false);
        bulb->SetLocalPosition({4, 4});
        bulb->SetActive(false);
        face->color = {};
        face->block.SetFloat("_Cutoff", 1);
        face->SetEnabled(false);

        pools->Return(o);
        CHECK(pools->Get(source) == o);
        CHECK_EQUAL(o->tag, "Lamp");
        CHECK_EQUAL(o->layer, 0);
        CHECK_EQUAL(bulb->layer, 0);
        CHECK_EQUAL(lamp->watts, 60);
        CHECK_EQUAL(lamp->chosen, 3);
        CHECK_EQUAL(lamp->label, "lamp");
    CHECK(lamp->route.size() == 1 && lamp->route[0] == Vec2(1, 2));
        CHECK(lamp->Enabled());
        CHECK(lamp->bulb == o && lamp->hours == 9);       // neither references nor run-time state
        CHECK(bulb->ActiveSelf() && bulb->LocalPosition() == Vec3(0, 1));
        CHECK_EQUAL(face->color, Color(1, 1, 0, 1));
        CHECK(!face->block.Has("_Cutoff"));
        CHECK(face->IsActiveAndEnabled());
    }
}

TEST("pools keep their limits and forget what was destroyed") {
    LogCatcher log("on purpose");
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    auto* source = PoolTemplate("pool-item");
    Item::told.clear();
    pools->SetMaxSize(source, 4);
    pools->Prewarm(source, 10);
    CHECK_EQUAL(pools->GetAvailableCount(source), 4);
    CHECK_EQUAL(Item::told, "");
    Ref<GameObject> all[6];
    for (auto& o : all) o = pools->Get(source);
    CHECK_EQUAL(pools->GetTotalCreated(source), 6);
    Destroy(all[0].get());                                // with its scene, say
    World::FreeDestroyed();
    CHECK_EQUAL(pools->GetInUseCount(source), 5);
    pools->ReturnAll(source);
    CHECK_EQUAL(pools->GetAvailableCount(source), 4);     // the fifth found the pool full
    CHECK_EQUAL(pools->GetInUseCount(source), 0);
    CHECK(!all[5] || !all[1] || !all[2] || !all[3] || !all[4]);
    pools->SetMaxSize(source, 1);
    CHECK_EQUAL(pools->GetAvailableCount(source), 1);

    auto* woken = pools->Get(source);
    pools->Return(woken);
    woken->SetActive(true);                               // other code uses it: the pool leaves it alone
    CHECK(pools->Get(source) != woken && woken->Alive());

    auto* first = pools->Get(source);
    first->GetComponent<Item>()->takes = PoolTemplate("pool-failing");   // takes another object inside its call
    pools->Return(first);
    Item::told.clear();
    pools->Get(source);
    CHECK_EQUAL(Item::told, "reset spawn reset spawn ");
    pools->ClearAll();
    World::FreeDestroyed();
    CHECK_EQUAL(pools->GetStats().TotalPools, 0);
    auto* stranger = new GameObject("stranger");
    pools->Return(stranger);
    CHECK(!stranger->Alive());
}

TEST("an item that returns itself at once is in its pool only once, and Get gives nothing") {
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    auto* source = PoolTemplate("pool-hasty");
    HastyItem::when = "enable";
    CHECK(!pools->Get(source));                           // not registered in the pool yet: it is destroyed
    HastyItem::when = "despawn";
    pools->Return(pools->Get(source));
    for (auto* when : {"enable", "spawn"}) {
        HastyItem::when = when;
        CHECK(!pools->Get(source));
        CHECK_EQUAL(pools->GetStats().Text(), "Pools: 1, Available: 1, InUse: 0, Created: 1");
    }
}

TEST("a pool's counts stay right when several of its objects are destroyed in one frame") {
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    auto* source = PoolTemplate("pool-item");
    Ref<GameObject> all[4];
    Item::told.clear();
    for (auto& o : all) o = pools->Get(source);
    for (int i : {0, 3, 2}) Destroy(all[i].get());
    World::FreeDestroyed();
    CHECK_EQUAL(pools->GetInUseCount(source), 1);
    pools->ReturnAll(source);
    CHECK(!all[1]->ActiveSelf());
    CHECK_EQUAL(pools->GetInUseCount(source), 0);
}

TEST("spawning and despawning works with and without pools, at once and later") {
    auto* source = PoolTemplate("pool-item");
    auto* plain = SpawnPooled(source, {1, 2});
    DespawnPooled(plain);
    CHECK(!plain->Alive());
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    auto* pooled = SpawnPooled(source, {1, 2});
    DespawnPooled(pooled, 0.05f);
    Wait(0.03);
    CHECK(pooled->ActiveSelf());
    Wait(0.03);
    CHECK(!pooled->ActiveSelf() && pools->GetAvailableCount(source) == 1);
    SpawnPooled(source);                                  // the same object: the old delayed despawn is cancelled
    Wait(0.15);
    CHECK(pooled->ActiveSelf());

    auto* carrier = new GameObject("carrier");            // itself pooled, it is switched off and used again
    auto* carried = SpawnPooled(source, carrier);
    DespawnPooled(carried, 0.05f);
    carrier->SetActive(false);
    Wait(0.1);
    carrier->SetActive(true);
    Wait(0.03);
    CHECK(!carried->ActiveSelf() && pools->GetInUseCount(source) == 1);

    carried = SpawnPooled(source, carrier);
    DespawnPooled(carried, 0.05f);
    carrier->SetActive(false);
    DespawnPooled(carried);                               // early, which cancels the delayed one
    carried = SpawnPooled(source);
    Wait(0.1);
    CHECK(carried->ActiveSelf());
}

TEST("an effect returns to its pool when its last particle is gone") {
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    auto* source = PoolTemplate("pool-sparks");
    GameObject* sparks = PlayEffect(source, {1, 2});
    Wait(3.5);
    CHECK(sparks->ActiveSelf() && sparks->Position() == Vec3(1, 2));
    Wait(0.25);
    CHECK(!sparks->ActiveSelf() && pools->GetAvailableCount(source) == 1);

    VfxSpawner::StopLoopedVfx(sparks);                    // too late: this doesn't affect its next use
    CHECK(VfxSpawner::Spawn(source, new GameObject("lamp")) == sparks);
    Wait(4);
    CHECK(sparks->ActiveSelf());
    VfxSpawner::StopLoopedVfx(sparks);
    Wait(2);
    CHECK(sparks->ActiveSelf());
    Wait(0.25);
    CHECK(!sparks->ActiveSelf());
    CHECK_EQUAL(PlayEffect(source, new GameObject("lamp"), 1.5f)->LocalScale().x, 3.f);

    GameObject* light = VfxSpawner::Spawn(PoolTemplate("pool-lamp"), new GameObject("post"));
    VfxSpawner::StopLoopedVfx(light);                     // it has no particles to wait for
    CHECK(!light->ActiveSelf());
}

TEST("pauses by several callers, and the time scale after them") {
    auto* time = (new GameObject("time"))->AddComponent<TimeManager>();
    time->PauseGame();
    time->PauseGame();
    time->SetTimeScale(0.5f);
    time->ResumeGame();
    CHECK(time->IsPaused() && Time::timeScale == 0);
    CHECK_NEAR(Time::fixedDeltaTime, 0.000002, 1e-9);
    time->ResumeGame();
    CHECK_NEAR(Time::timeScale, 0.5, 1e-6);
    time->SetDebugSlowMo(0);
    CHECK_NEAR(time->DebugScale(), 0.01, 1e-6);
    time->SetDebugSlowMo(0.5f);
    CHECK_NEAR(Time::timeScale, 0.25, 1e-6);
    CHECK_NEAR(Time::fixedDeltaTime, 0.005, 1e-6);
    time->SetTimeScale(0);
    time->PauseGame();
    time->ResumeGame();
    CHECK_EQUAL(time->BaseScale(), 0);                    // frozen before the pause, frozen after it
    time->ResetTimeScale();
    for (int i = 0; i < 3; i++) time->PauseGame();
    time->ForceResume();
    CHECK(!time->IsPaused() && time->PauseRequestCount() == 0);

    // Slow motions that overlap: each removes only its own factor, and a pause between them changes nothing.
    time->SetTimeFactor("chip", 0.5f);
    time->SetTimeFactor("dash", 0.2f);
    CHECK_NEAR(Time::timeScale, 0.1, 1e-6);
    time->RemoveTimeFactor("chip");
    time->PauseGame();
    CHECK_EQUAL(Time::timeScale, 0);
    time->ResumeGame();
    CHECK_NEAR(Time::timeScale, 0.2, 1e-6);
    time->RemoveTimeFactor("dash");
    CHECK_EQUAL(Time::timeScale, 1);

    time->SetTimeScaleSmooth(0, 0.2f);
    Wait(0.1);
    CHECK(Time::timeScale > 0 && Time::timeScale < 1);
    Wait(0.2);
    CHECK_EQUAL(Time::timeScale, 0);
    time->SetTimeScaleSmooth(1, 0.2f);
    Wait(0.1);
    time->PauseGame();
    time->ResumeGame();
    CHECK_EQUAL(Time::timeScale, 1);                      // where it was going
}
