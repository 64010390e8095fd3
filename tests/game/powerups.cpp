// Power-ups from start to end, and the changed rules of a run.
#include "engine/base/time.h"
#include "engine/draw/light.h"
#include "engine/scene/world.h"
#include "engine/skeleton/player.h"
#include "game/core/IPlayerController.h"
#include "game/core/TimeManager.h"
#include "game/economy/UpgradeManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/modifiers/ModifierSelectionConfigSO.h"
#include "game/player/MagnetVfxHandler.h"
#include "game/player/PlayerController.h"
#include "game/powerups/PowerUpManager.h"
#include "game/powerups/PowerUps.h"
#include "game/run/GameplayManager.h"
#include "game/run/ModifierVisualApplier.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
// Records the calls it gets, and can fail.
struct Probe : TimedPowerUpBaseSO {
    std::string* told;
    bool fails = false;
    explicit Probe(std::string& told) : told(&told) { duration = 5; }
    void Say(const char* what) const { *told += what; if (fails) throw std::runtime_error("fails on purpose"); }
    void Activate(IRun&) override { Say("start "); }
    void Deactivate(IRun&) override { Say("end "); }
};

struct Helped {
    GameplayManager* run;
    PowerUpManager* powerUps;
    Ref<PlayerController> player;
    std::string told;
    std::vector<EventToken> tokens;

    Helped() {
        UseGameAssets();
        (new GameObject("time"))->AddComponent<TimeManager>();
        run = (new GameObject("run"))->AddComponent<GameplayManager>();
        run->State = GameplayState::Playing;
        player = Instantiate(Assets::Find<Template>("player"))->GetComponent<PlayerController>();
        run->RegisterPlayer(player.get());
        powerUps = &run->PowerUps();
        auto tell = [this](auto& event, const char* what) { tokens.push_back(event.Listen([this, what](auto...) { told += what; })); };
        tell(powerUps->OnPowerUpCollected, "collected ");
        tell(powerUps->OnPowerUpActivated, "activated ");
        tell(powerUps->OnPowerUpDeactivated, "over ");
        tell(powerUps->OnPowerUpRefreshed, "again ");
        tell(powerUps->OnPowerUpListChanged, "list ");
    }
    ~Helped() { World::Clear(); }
    std::string Told() { return std::exchange(told, ""); }
};
}

TEST("a power-up starts when it is collected, restarts when collected again, and ends once") {
    Helped h;
    Probe magnet(h.told);
    h.powerUps->CollectPowerUp(&magnet);
    CHECK_EQUAL(h.Told(), "collected list start list activated ");
    h.powerUps->Update(3, 0);
    h.powerUps->CollectPowerUp(&magnet);
    CHECK_EQUAL(h.Told(), "collected list start again list activated ");
    CHECK_EQUAL(h.powerUps->GetPowerUpTimeLeft(&magnet), 5.f);
    h.powerUps->Update(4.9f, 0);
    h.powerUps->Update(0.2f, 0);
    h.powerUps->Update(0.2f, 0);
    CHECK_EQUAL(h.Told(), "end over ");
    CHECK(!h.powerUps->IsPowerUpActive(&magnet));

    h.powerUps->ForceAutoActivateAll = false;             // then it waits until it is activated
    h.powerUps->CollectPowerUp(&magnet);
    h.powerUps->CollectPowerUp(&magnet);
    CHECK_EQUAL(h.powerUps->GetPowerUpCount(&magnet), 2);
    h.Told();
    for (int i = 0; i < 3; i++) h.powerUps->ActivatePowerUp(&magnet);
    CHECK_EQUAL(h.Told(), "start activated start again list activated ");
}

TEST("a power-up that fails still ends, and a reset ends all without an event for each") {
    LogCatcher log("on purpose");
    Helped h;
    Probe sound(h.told), broken(h.told);
    broken.fails = true;
    h.powerUps->CollectPowerUp(&broken);
    h.powerUps->CollectPowerUp(&sound);
    h.powerUps->Update(1, 0);
    h.Told();
    h.powerUps->ResetAll();
    CHECK_EQUAL(h.Told(), "end end list ");
    CHECK(h.powerUps->GetActivePowerUps().empty());
}

TEST("the shield stays as long as any power-up brings it, upgrades included") {
    Helped h;
    auto* upgrades = (new GameObject)->AddComponent<UpgradeManager>();
    ShieldPowerUpSO shield;
    OverclockPowerUpSO overclock;
    shield.duration = 2;
    overclock.duration = 1;
    upgrades->SetLevel(UpgradeIds::AiCore, 10);
    h.powerUps->CollectPowerUp(&shield);
    CHECK_NEAR(h.powerUps->GetPowerUpTimeLeft(&shield), 2.6, 1e-5);
    Wait(0.5);
    h.powerUps->CollectPowerUp(&overclock);
    Wait(1.5);
    CHECK(!h.powerUps->IsPowerUpActive(&overclock) && h.player->IsShieldEnabled());
    int broke = 0;
    auto token = h.player->OnShieldBreak.Listen([&] { broke++; });
    h.run->State = GameplayState::PreGame;                // its time doesn't run during a countdown
    Wait(2);
    h.run->State = GameplayState::Playing;
    Wait(0.5);
    CHECK(h.player->IsShieldEnabled());
    Wait(0.2);
    CHECK(!h.player->IsShieldEnabled() && !h.powerUps->IsPowerUpActive(&shield));
    CHECK_EQUAL(broke, 1);
}

TEST("a shield warns and bursts when its time is over, also if the player was out of the level meanwhile") {
    Helped h;
    ShieldPowerUpSO shield;
    int broke = 0;
    auto token = h.player->OnShieldBreak.Listen([&] { broke++; });
    h.powerUps->CollectPowerUp(&shield);
    h.run->SetPlayerPresent(false);
    Wait(1);
    h.run->SetPlayerPresent(true);
    Wait(2.1);
    auto blinks = [&] { return h.player->GetComponentInChildren<SkeletonRenderer>()->block.GetColor("_Color").a < 0.9f; };
    CHECK(Happens(blinks, 0.5));                          // two seconds before
    Wait(2);
    CHECK(!h.player->IsShieldEnabled());
    CHECK_EQUAL(broke, 1);
}

TEST("time that was slowed or stopped goes on as before, in whatever order") {
    Helped h;
    SlowMoChipPowerUpSO slow;
    TimeFreezePowerUpSO freeze;
    freeze.duration = 0.5f;
    h.powerUps->CollectPowerUp(&slow);
    h.powerUps->CollectPowerUp(&slow);
    Frames(1);
    h.powerUps->CollectPowerUp(&freeze);
    CHECK_EQUAL(Time::timeScale, 0.f);
    TimeManager::Instance->PauseGame();
    for (auto state : {GameplayState::Paused, GameplayState::Playing}) {   // by the player, and by a hack
        h.run->State = state;
        Wait(2);
        CHECK(h.powerUps->IsPowerUpActive(&freeze));
    }
    TimeManager::Instance->ResumeGame();
    Wait(0.6);
    CHECK_EQUAL(Time::timeScale, 0.5f);
    Wait(10.5);                                           // at half the speed
    CHECK_EQUAL(Time::timeScale, 1.f);
    slow.slowMoScale = 0;
    h.powerUps->CollectPowerUp(&slow);
    Wait(5.1);
    CHECK_EQUAL(Time::timeScale, 1.f);
}

TEST("of two power-ups of one kind, the first to end leaves the effect of the other") {
    Helped h;
    MagnetPowerUpSO weak, strong;
    SlowMoChipPowerUpSO slow, slower;
    DoubleJumpPowerUpSO brief, jump;
    weak.duration = slower.duration = brief.duration = 1;
    slower.slowMoScale = 0.25f;
    h.player->EnableDoubleJump(false);
    for (PowerUpBaseSO* each : std::initializer_list<PowerUpBaseSO*>{&strong, &weak, &brief, &jump, &slow, &slower}) h.powerUps->CollectPowerUp(each);
    CHECK_EQUAL(Time::timeScale, 0.25f);
    Wait(4.5);
    CHECK(!h.powerUps->IsPowerUpActive(&weak) && !h.powerUps->IsPowerUpActive(&slower));
    CHECK(h.player->IsMagnetEnabled() && h.player->IsDoubleJumpEnabled());
    CHECK_EQUAL(Time::timeScale, 0.5f);
    Wait(10);
    CHECK(!h.player->IsMagnetEnabled() && !h.player->IsDoubleJumpEnabled());
    CHECK_EQUAL(Time::timeScale, 1.f);
}

TEST("the end of a power-up only removes what the player didn't have before") {
    Helped h;
    DoubleJumpPowerUpSO jump;
    for (bool before : {true, false}) {
        h.player->EnableDoubleJump(before);
        for (int i = 0; i < 2; i++) h.powerUps->CollectPowerUp(&jump);
        CHECK(h.player->IsDoubleJumpEnabled());
        h.powerUps->Update(6, 0);
        CHECK_EQUAL(h.player->IsDoubleJumpEnabled(), before);
    }
    auto* modifiers = (new GameObject)->AddComponent<GameplayModifierManager>();
    GameplayModifierSO card;
    card.valueMode = ValueCalculationMode::Multiply;
    card.value = 3;
    modifiers->Add(&card);
    DoubleCoinsPowerUpSO coins;
    h.powerUps->CollectPowerUp(&coins);
    CHECK_EQUAL(GameplayModifierManager::CoinMultiplier(), 6.f);
    Destroy(h.run);                                       // the level ends while it is active
    Frames(1);
    CHECK_EQUAL(GameplayModifierManager::CoinMultiplier(), 3.f);
}

TEST("rings of waves run in while the magnet is on, and are gone with it") {
    Helped h;
    auto waves = [&] {
        int count = 0;
        for (auto* face : FindAll<SpriteRenderer>()) count += face->gameObject->name == "magnet-wave-effect";
        return count;
    };
    const auto& ring = *Assets::Find<MagnetWaveConfigSO>("player-magnet");
    h.player->EnableMagnet(true);
    Wait(ring.spawnInterval - Frame);
    CHECK_EQUAL(waves(), 0);
    Wait(2 * Frame);
    CHECK_EQUAL(waves(), ring.waveCount);
    Wait(3);                                              // they don't pile up
    CHECK(waves() <= ring.waveCount * int(std::ceil(ring.waveDuration / ring.spawnInterval)));
    h.player->EnableMagnet(false);
    Frames(1);
    CHECK_EQUAL(waves(), 0);
}

// ---- changed rules ----

TEST("modifiers of one type add up in their own way") {
    auto* modifiers = (new GameObject)->AddComponent<GameplayModifierManager>();
    using Mode = ValueCalculationMode;
    struct { Mode modes[2]; float values[2]; bool stack; float together; } cases[] = {
        {{Mode::Multiply, Mode::Multiply}, {2, 1.5f}, false, 3}, {{Mode::Multiply, Mode::Flag}, {2, 9}, true, 4}, {{Mode::Add, Mode::Add}, {0.5f, 2}, false, 2.5f},
        {{Mode::Multiply, Mode::Override}, {2, 7}, false, 7}, {{Mode::Add, Mode::Multiply}, {0.5f, 4}, true, 16}, {{Mode::Flag, Mode::Flag}, {5, 5}, false, 1}};
    for (auto& c : cases) {
        GameplayModifierSO two[2];
        for (int i : {0, 1}) {
            two[i].valueMode = c.modes[i];
            two[i].value = c.values[i];
            two[i].canStack = c.stack;
            for (int times = 0; times < 2; times++) modifiers->Add(&two[i]);
        }
        CHECK_NEAR(modifiers->GetMultiplier(GameplayModifierType::CoinMultiplier), c.together, 1e-5);
        modifiers->Clear();
        CHECK_EQUAL(modifiers->GetMultiplier(GameplayModifierType::CoinMultiplier), 1.f);
    }
    World::Clear();
}

TEST("cards pair modifiers of similar strength") {
    GameplayModifierSO all[5];
    struct { ModifierSentiment sentiment; int impact; ModifierCategory category; } kinds[] = {
        {ModifierSentiment::Positive, 3, ModifierCategory::Gameplay}, {ModifierSentiment::Positive, 9, ModifierCategory::Reward},
        {ModifierSentiment::Negative, 4, ModifierCategory::Penalty}, {ModifierSentiment::Neutral, 1, ModifierCategory::Gameplay},
        {ModifierSentiment::Negative, 9, ModifierCategory::Cosmetic}};
    ModifierDatabaseSO database;
    for (int i = 0; i < 5; i++) {
        all[i].sentiment = kinds[i].sentiment;
        all[i].impactStrength = kinds[i].impact;
        all[i].category = kinds[i].category;
        database.modifiers.push_back(&all[i]);
    }
    ModifierSelectionConfigSO config;
    CHECK(config.GenerateCards().empty());
    config.database = &database;
    for (int i = 0; i < 20; i++) {
        auto cards = config.GenerateCards();
        CHECK_EQUAL(cards.size(), 2u);
        auto& pair = cards[cards[0].IsPair() ? 0 : 1];
        auto& single = cards[cards[0].IsPair() ? 1 : 0];
        CHECK_EQUAL(pair.Positive, &all[0]);
        CHECK_EQUAL(pair.Negative, &all[2]);
        CHECK_EQUAL(single.Positive, &all[3]);
        CHECK(single.IsSingle());
    }
}

TEST("the visual effect of a modifier ends with it, without affecting others") {
    Helped h;
    auto* modifiers = (new GameObject)->AddComponent<GameplayModifierManager>();
    (new GameObject)->AddComponent<ModifierVisualApplier>();
    auto* camera = (new GameObject)->AddComponent<Camera>();
    auto* daylight = (new GameObject)->AddComponent<Light>();
    daylight->lightType = LightType::Global;
    daylight->intensity = 0.8f;
    GameplayModifierSO mirror, dark, big, bigger;
    mirror.type = GameplayModifierType::MirrorMode;
    dark.type = GameplayModifierType::DarkMode;
    dark.value = 2;
    big.type = bigger.type = GameplayModifierType::BigHead;
    big.value = 3;
    bigger.value = 4;
    for (auto* m : {&mirror, &dark, &big, &big}) modifiers->Add(m);
    ModifierVisualApplier::Instance->RefreshActiveEffects();
    Frames(2);
    auto head = [&] { return h.player->GetComponentInChildren<SkeletonPlayer>(true)->skeleton.FindBone("head")->scale.x; };
    Light* lamp = h.player->GetComponentInChildren<Light>();
    CHECK(camera->mirrored && lamp);
    CHECK_NEAR(daylight->intensity, 0.05, 1e-6);
    CHECK_EQUAL(lamp->outerRadius, 10.f);
    CHECK_EQUAL(head(), 3.f);
    modifiers->Add(&bigger);
    modifiers->Remove(&big);
    Frames(2);
    CHECK_EQUAL(head(), 4.f);

    modifiers->Remove(&dark);
    CHECK_NEAR(daylight->intensity, 0.8, 1e-6);
    CHECK(camera->mirrored && !h.player->GetComponentInChildren<Light>());

    // A level with a night of its own is dark already, and stays as it is.
    auto* night = (new GameObject)->AddComponent<Light>();
    night->lightType = LightType::Global;
    night->intensity = -0.6f;
    modifiers->Add(&dark);
    CHECK_NEAR(daylight->intensity, 0.8, 1e-6);
    CHECK(!h.player->GetComponentInChildren<Light>());
    modifiers->Clear();
    Frames(2);
    CHECK(!camera->mirrored);
    CHECK_EQUAL(head(), 1.f);
}
