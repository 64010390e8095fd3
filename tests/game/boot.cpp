// From the start of the process to the first screen, whatever the external services do.
#include "engine/base/time.h"
#include "engine/draw/post.h"
#include "engine/draw/sprite.h"
#include "engine/loop.h"
#include "engine/platform/device.h"
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/GameContentCatalogSO.h"
#include "game/boot/AppUpdateManager.h"
#include "game/boot/GameBootstrap.h"
#include "game/boot/Preloader.h"
#include "game/core/DeviceQuality.h"
#include "game/core/LocalAppUpdateService.h"
#include "game/core/LocalGamesService.h"
#include "game/core/SceneLoader.h"
#include "game/core/ServiceLocator.h"
#include "game/level/LevelConfigSO.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <filesystem>

namespace {
struct Booting {                                          // starts the game for a player who has finished the tutorial
    Ref<LevelConfigSO>& lesson = (UseGameAssets(), Assets::Find<GameContentCatalogSO>("GameContentCatalog")->tutorialLevelConfig);
    Ref<LevelConfigSO> usual = std::exchange(lesson, nullptr);
    LocalGamesService* games;
    LocalAppUpdateService* store;
    Booting() {
        SetDataFolder((std::filesystem::temp_directory_path() / "boot").string());
        PreloadState::IsPreloadLoaded = false;
        StartGame();
        games = FindFirst<LocalGamesService>();
        store = FindFirst<LocalAppUpdateService>();
    }
    ~Booting() {
        PreloadState::IsPreloadLoaded = true;
        lesson = usual;
    }
    float Time(double within = 60) { return SecondsUntil([] { return PreloadState::IsPreloadLoaded; }, within); }
};

void BeginRun() {
    auto run = (new GameObject("run"))->AddComponent<GameplayManager>();
    run->State = GameplayState::Playing;
    run->SetEnabled(false);                               // it has no level
}

using enum ServiceMood;
}

TEST("the game starts whatever its services do, within known times") {
    LogCatcher log("Google Play");
    struct Case { ServiceMood signIn, cloud, update; float from, to; bool signedIn; } cases[] = {
        {Answers, Answers, Answers, 0, 0.5f, true}, {Fails, Answers, Answers, 0, 0.5f, false}, {Answers, Fails, Fails, 0, 0.5f, true},
        {Silent, Answers, Answers, 14, 14.5f, false}, {Answers, Silent, Answers, 8, 8.5f, true}, {Answers, Answers, Silent, 5, 5.5f, true},
        {Silent, Silent, Silent, 19, 19.5f, false},
    };
    for (auto& c : cases) {
        Booting boot;
        boot.games->signInMood = c.signIn;
        boot.games->mood = c.cloud;
        boot.store->mood = c.update;
        float time = boot.Time();
        CHECK(time >= c.from && time < c.to);
        CHECK_EQUAL(boot.games->IsSignedIn(), c.signedIn);
        World::Clear();
    }
}

TEST("a late answer to the silent sign-in ends the wait for the other") {
    Booting boot;
    boot.games->knowsPlayer = true;
    boot.games->signInDelay = 8;                          // the first attempt is given up after 7 seconds
    float time = boot.Time();
    CHECK(time > 7.9f);
    CHECK(time < 8.5f);
    CHECK(boot.games->IsSignedIn());
}

TEST("a scene that is opened before the game has started comes after the start") {
    LogCatcher log("No camera available");
    for (const char* scene : {"Gameplay", "MainMenu"}) {
        Booting boot;
        World::LoadScene(scene);
        Frames(2);
        CHECK_EQUAL(World::SceneName(), "Preloader");
        CHECK(Happens([&] { return World::SceneName() == scene; }, 3));
        DebugGameConfigHolder::DebugConfig = nullptr;     // set when the scene was redirected to the Preloader
        World::Clear();
    }
}

TEST("a newer version is installed when it is newer by enough, and a broken download doesn't keep the game from starting") {
    struct Case { int newest, least; AppUpdateMode mode; ServiceMood download; float from, to; } cases[] = {
        {105, 10, AppUpdateMode::Immediate, Answers, 0, 0.5f}, {105, 5, AppUpdateMode::Immediate, Answers, 2, 2.5f},
        {105, 5, AppUpdateMode::Flexible, Answers, 2, 2.5f}, {105, 0, AppUpdateMode::Immediate, Fails, 1, 1.5f},
        {105, 0, AppUpdateMode::Immediate, Silent, 31, 32}, {100, 0, AppUpdateMode::Immediate, Answers, 0, 0.5f},
    };
    UseGameAssets();
    AppUpdateConfigSO* config = Assets::Find<AppUpdateConfigSO>("update-settings");
    Device::versionCode = 100;
    for (auto& c : cases) {
        Booting boot;
        config->minVersionCodeDiff = c.least;
        config->updateMode = c.mode;
        boot.store->newestVersion = c.newest;
        boot.store->downloadMood = c.download;
        boot.store->downloadTime = 2;
        float time = boot.Time();
        CHECK(time >= c.from && time < c.to);
        CHECK(AppUpdateManager::Instance->IsCheckComplete());
        World::Clear();
    }
    Device::versionCode = 0;
    config->minVersionCodeDiff = 0;
    config->updateMode = AppUpdateMode::Immediate;
}

TEST("a broken-off update goes on once, although the game asks for it both on its return and at its start") {
    struct Store final : Thing, IAppUpdateService {
        int started = 0;
        Answer<AppUpdateInfo> GetAppUpdateInfo() override {
            Answer<AppUpdateInfo> answer;
            answer.Give({.availability = UpdateAvailability::InProgress});
            return answer;
        }
        std::shared_ptr<const AppUpdateRequest> StartUpdate(const AppUpdateInfo&, AppUpdateMode) override { started++; return std::make_shared<AppUpdateRequest>(); }
        Answer<UpdateError> CompleteUpdate() override { return {}; }
    } store;
    ServiceLocator::Register<IAppUpdateService>(&store);
    auto* updates = (new GameObject("updates"))->AddComponent<AppUpdateManager>();
    PutGameAside(true);
    PutGameAside(false);
    updates->CheckForUpdate();
    Wait(1);
    CHECK_EQUAL(store.started, 1);
    World::Clear();
}

TEST("what a phone is too weak for is switched off, as a whole or in parts") {
    struct { int tier; QualityGateMode mode; bool object, part; } cases[] = {
        {DeviceQuality::MEDIUM, QualityGateMode::WholeObject, true, true}, {DeviceQuality::LOW, QualityGateMode::WholeObject, false, true},
        {DeviceQuality::MEDIUM, QualityGateMode::Components, true, true}, {DeviceQuality::LOW, QualityGateMode::Components, true, false},
    };
    for (auto& c : cases) {
        DeviceQuality::SetTier(c.tier);
        auto* o = new GameObject("decoration");
        o->SetActive(false);                              // the gate acts when it is created: so it has its settings by then
        auto* part = o->AddComponent<SpriteRenderer>();
        auto* gate = o->AddComponent<QualityGate>();
        gate->minTier = DeviceQuality::MEDIUM;
        gate->mode = c.mode;
        gate->components = {part, nullptr};
        o->SetActive(true);
        CHECK(o->ActiveSelf() == c.object && part->Enabled() == c.part);
    }
    DeviceQuality::SetTier(DeviceQuality::DetectTier());
}

TEST("where the hardware is only guessed, a phone that can't keep the frame rate counts as weaker from the next load on") {
    const int usual = DeviceQuality::Tier();
    constexpr int Weak = DeviceQuality::LOW, Usual = DeviceQuality::MEDIUM, Strong = DeviceQuality::HIGH;
    struct Phone { int frameRate, display, guessed, tier; } phones[] = {
        {60, 60, Usual, Usual}, {30, 60, Usual, Weak}, {50, 60, Usual, Usual}, {50, 60, Strong, Usual}, {60, 60, Strong, Strong},
        {25, 60, Usual, Weak}, {20, 90, Usual, Weak},     // so slow that the game makes two frames for each picture
        {30, 30, Usual, Usual},                           // it saves power
    };
    for (auto& phone : phones) {
        const double frame = 1. / phone.frameRate;
        Device::isGuessed = true;
        Screen::refreshRate = phone.display;
        DeviceQuality::SetTier(phone.guessed);
        Booting boot;
        boot.Time();
        auto play = [frame](double seconds) { for (; seconds > 0; seconds -= frame) RunPicture(frame); };
        play(1);
        BeginRun();
        play(20);
        CHECK_EQUAL(DeviceQuality::Tier(), phone.guessed);
        SceneLoader::Instance->LoadScene({.SceneName = "MainMenu"});
        play(1);
        CHECK_EQUAL(DeviceQuality::Tier(), phone.tier);
        World::Clear();
    }
    Device::isGuessed = false;
    Screen::refreshRate = 60;
    PostEffects::Current() = {};
    DeviceQuality::SetTier(usual);
    GameBootstrap().ApplySettings();
}

TEST("a phone that is late with its pictures gets the next even rate, and keeps it for some minutes, or until the player leaves") {
    constexpr int Usual = DeviceQuality::MEDIUM, Strong = DeviceQuality::HIGH;
    struct Phone { int tier, display, able, rate, lower, saving, there; } phones[] = {   // saving: the display's rate while it saves power
        {Strong, 120, 120, 120, 120, 60, 60}, {Strong, 120, 100, 120, 60, 90, 90}, {Strong, 144, 90, 144, 72, 60, 60}, {Strong, 90, 70, 90, 45, 60, 60},
        {Strong, 60, 50, 60, 60, 30, 30}, {Usual, 90, 100, 90, 90, 60, 60}, {Usual, 90, 70, 90, 45, 60, 60}, {Usual, 120, 70, 60, 60, 90, 90},
    };
    const int usual = DeviceQuality::Tier();
    for (auto& phone : phones) {
        DeviceQuality::SetTier(phone.tier);
        Screen::refreshRate = 60;
        Booting boot;
        boot.Time();
        Screen::refreshRate = phone.display;              // it is known only now
        auto play = [](double seconds, double able) {
            for (double frame; seconds > 0; seconds -= frame) RunFrame(frame = 1 / std::min(able, FrameRate::Even()));
        };
        play(5, 1000);
        CHECK_EQUAL(FrameRate::Even(), phone.rate);
        play(20, 60);                                     // some displays rest while nobody touches a menu
        CHECK_EQUAL(FrameRate::Even(), phone.rate);
        BeginRun();
        play(20, phone.able);
        CHECK_EQUAL(FrameRate::Even(), phone.lower);
        Screen::refreshRate = phone.saving;
        play(1, 1000);
        CHECK_EQUAL(FrameRate::Even(), phone.there);
        Screen::refreshRate = phone.display;
        play(20, 1000);
        CHECK_EQUAL(FrameRate::Even(), phone.lower);
        PutGameAside(true);
        PutGameAside(false);
        CHECK_EQUAL(FrameRate::Even(), phone.rate);

        play(20, phone.able);
        for (int rate : {phone.lower, phone.rate}) {      // loading soon, and after five minutes
            PreloadState::IsPreloadLoaded = false;
            play(0.1, 1000);
            PreloadState::IsPreloadLoaded = true;
            CHECK_EQUAL(FrameRate::Even(), rate);
            Time::realtime += 300;
            play(1, 1000);
        }
        World::Clear();
    }
    Screen::refreshRate = 60;
    PostEffects::Current() = {};
    DeviceQuality::SetTier(usual);
    GameBootstrap().ApplySettings();
}

TEST("a phone is rated by its hardware, and draws as often as it can") {
    struct Phone { int graphicsMemory, shaderLevel, memory, processors, textureSize, display, score, frameRate; float step; } phones[] = {
        {4096, 45, 6144, 8, 16384, 60, 74, 60, 0.02f}, {4096, 45, 6144, 8, 16384, 144, 74, 120, 0.02f}, {4096, 45, 6144, 8, 16384, 90, 74, 90, 0.02f},
        {4096, 45, 6144, 8, 4096, 144, 67, 60, 0.02f}, {400, 34, 1500, 2, 2048, 60, 11, 30, 0.033f},
    };
    const int display = Screen::refreshRate;
    const auto hardware = std::tuple(Device::graphicsMemory, Device::shaderLevel, Device::memory, Device::processors, Device::maxTextureSize);
    for (auto& p : phones) {
        std::tie(Device::graphicsMemory, Device::shaderLevel, Device::memory, Device::processors, Device::maxTextureSize)
            = std::tuple(p.graphicsMemory, p.shaderLevel, p.memory, p.processors, p.textureSize);
        Screen::refreshRate = p.display;
        DeviceQuality::SetTier(DeviceQuality::DetectTier());
        CHECK_EQUAL(DeviceQuality::Score, p.score);
        GameBootstrap settings;
        settings.AdjustForDevice();
        CHECK(settings.targetFrameRate == p.frameRate && settings.fixedTimestep == p.step);
    }
    std::tie(Device::graphicsMemory, Device::shaderLevel, Device::memory, Device::processors, Device::maxTextureSize) = hardware;
    Screen::refreshRate = display;
    PostEffects::Current() = {};
    DeviceQuality::SetTier(DeviceQuality::DetectTier());
}
