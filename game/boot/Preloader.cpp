#include "game/boot/Preloader.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/loop.h"
#include "engine/scene/world.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/achievements/AchievementManager.h"
#include "game/ads/AdsManager.h"
#include "game/boot/AppUpdateManager.h"
#include "game/camera/CameraManager.h"
#include "game/core/IGamesService.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/PreloadState.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SoundManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayConfigSO.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

ASSET(PreloaderConfigSO)
void PreloaderConfigSO::ManagerEntry::Describe(Fields& f) { FIELDS(prefab, postInitializeAction); }
void PreloaderConfigSO::Describe(Fields& f) { FIELDS(signInTimeoutSeconds, managers); }

COMPONENT(Preloader)
void Preloader::Describe(Fields& f) { FIELDS(preloaderConfig); }

void Preloader::Start() {
    FrameRate::target = 60;
    FrameRate::verticalSync = false;
    StartRoutine(BootstrapSequence());
}

Routine Preloader::BootstrapSequence() {
    if (!preloaderConfig) {
        Logger::LogError("[Preloader] Missing PreloaderConfigSO reference – cannot continue.", Tags::System);
        co_return;
    }
    const RoutineHandle reading = StartRoutine(ReadManagers());
    bool signedIn = false;
    co_await SignInToGooglePlayWithTimeout(signedIn);
    Note(Tags::Player, "[Preloader] GPG sign-in result: signedIn={0}, done={1}", signedIn, true);
    while (reading) co_await NextFrame();

    Stopwatch watch;
    auto finish = [&](const char* step) { timings.push_back({step, watch.Restart()}); };
    timings = InitializeManagersOrdered(*preloaderConfig);
    finish("Managers");

    co_await CheckForAppUpdate();
    finish("AppUpdate");

    auto* player = PlayerManager::Instance.get();
    if (!player) {
        Logger::LogError("[Preloader] PlayerManager not present after manager initialization.", Tags::System);
        co_return;
    }
    Answer<bool> loaded;
    player->LoadPlayerData([loaded] { loaded.Give(true); });   // LoadPlayerData has a time limit of its own
    while (!loaded.Arrived()) co_await NextFrame();
    finish("PlayerData");
    if (signedIn && AchievementManager::Instance) AchievementManager::Instance->SyncCompletedToGPG();
    PreloadState::IsPreloadLoaded = true;
    OnPreloadComplete();
    ShowFirstScreen();
    if (AchievementManager::Instance) AchievementManager::Instance->EvaluateAll();   // the last run may have been killed, and counts only now
    finish("ShowInitialUI");

    std::string report = "[Preloader] Ready:";
    for (auto& step : timings) report += Format(" {0} {1:F1} ms", step.Name, step.Ms);
    Logger::LogInfo(report, Tags::System);
}

// ---- signing in ----

// First silently, then with a dialog.
Routine Preloader::SignInToGooglePlayWithTimeout(bool& signedIn) {
    auto* games = ServiceLocator::Get<IGamesService>();
    if (!games) co_return;
    const double limit = preloaderConfig->signInTimeoutSeconds;

    Answer<GamesStatus> silent = games->SignIn(false);
    co_await silent.Within(float(limit));
    if (silent.Arrived() && *silent == GamesStatus::Success) {
        Logger::LogInfo("[Preloader] Google Play auto sign-in OK", Tags::Player);
        signedIn = true;
        co_return;
    }
    if (silent.Arrived()) Logger::LogWarning("[Preloader] Google Play auto sign-in failed: " + EnumName(*silent), Tags::Player);
    else Logger::LogWarning(Format("[Preloader] Google Play auto sign-in timeout after {0}s.", limit), Tags::Player);

    Logger::LogInfo("[Preloader] Attempting manual Google Play sign-in...", Tags::Player);
    Answer<GamesStatus> manual;
    auto give = [manual](GamesStatus status) { manual.Give(status); };
    if (!silent.Arrived()) silent.Then(this, give);       // a late answer of the silent one also counts
    games->SignIn(true).Then(this, give);
    co_await manual.Within(float(limit));
    signedIn = manual.Arrived() && *manual == GamesStatus::Success;
    if (signedIn) Logger::LogInfo("[Preloader] Google Play manual sign-in OK", Tags::Player);
    else if (manual.Arrived()) Logger::LogWarning("[Preloader] Google Play manual sign-in failed: " + EnumName(*manual), Tags::Player);
    else Logger::LogWarning(Format("[Preloader] Google Play manual sign-in timeout after {0}s.", limit), Tags::Player);
}

// ---- the managers ----

// They name nearly everything that the game is made of. A fixed number per frame, so that each start takes the same frames.
Routine Preloader::ReadManagers() const {
    constexpr int AssetsPerFrame = 64;
    int built = 0;
    for (int i = 0; i < 2; i++) co_await NextFrame();     // the first one is still that of the first picture
    for (auto& entry : preloaderConfig->managers) {
        const auto missing = MissingAssets(entry.prefab);
        if (missing) for (auto& name : *missing) {
            Assets::Find(name);
            if (++built % AssetsPerFrame == 0) co_await NextFrame();
        }
    }
}

static GameObject* CreateSingleton(const Template& manager) {   // returns nullptr if the manager exists already
    if (FindObject(manager.name)) return nullptr;
    GameObject* created = Instantiate(&manager);
    created->name = manager.name;
    created->surviveSceneLoads = true;
    Logger::LogInfo("[Preloader] Created " + manager.name, Tags::System);
    return created;
}

static void TryPostInitialize(PostInitAction action) {
    if (action == PostInitAction::InitializeAds && AdsManager::Instance) AdsManager::Instance->InitializeAds();
}

static void ValidateCoreDependencies() {
    std::string missing;
    auto need = [&](bool there, const char* name) { if (!there) missing += std::string("\n- MISSING: ") + name; };
    need(bool(GameManager::Instance), "GameManager");
    need(bool(PlayerManager::Instance), "PlayerManager");
    need(bool(UIManager::Instance), "UIManager");
    need(bool(CameraManager::Instance), "CameraManager");
    need(bool(SoundManager::Instance), "SoundManager");
    if (missing.empty()) Logger::LogInfo("[Preloader] Core dependency validation OK", Tags::System);
    else Logger::LogError("[Preloader] Missing core singletons:" + missing, Tags::System);
}

std::vector<Preloader::StepTiming> Preloader::InitializeManagersOrdered(const PreloaderConfigSO& config) {
    std::vector<StepTiming> timings;
    Stopwatch watch;
    for (auto& entry : config.managers) {
        auto prefab = Assets::Find<Template>(entry.prefab);
        if (!prefab) {
            Logger::LogWarning("[Preloader] Skipping null manager entry or prefab.", Tags::System);
            continue;
        }
        watch.Restart();
        bool created = CreateSingleton(*prefab);
        timings.push_back({prefab->name, watch.Restart()});
        if (created) TryPostInitialize(entry.postInitializeAction);
    }
    ValidateCoreDependencies();
    return timings;
}

// ---- the rest ----

Routine Preloader::CheckForAppUpdate() {
    if (auto* updates = AppUpdateManager::Instance.get()) co_await updates->CheckForUpdateAndWait();
    else Logger::LogWarning("[Preloader] AppUpdateManager not found. Add its prefab to PreloaderConfigSO.managers list.", Tags::System);
}

bool Preloader::ShouldAutoLaunchTutorial() {
    return GameManager::Content().tutorialLevelConfig && !TutorialLevelLauncher::IsTutorialCompleted();
}

void Preloader::ShowFirstScreen() const {
    auto* screens = UIManager::Instance.get();
    if (!screens) return Logger::LogError("[Preloader] UIManager missing – cannot show initial screen.", Tags::System);
    if (DebugGameConfigHolder::IsDebugMode()) return screens->Show(ScreenNames::Loading, "Gameplay");
    if (!ShouldAutoLaunchTutorial()) return screens->Show(ScreenNames::Loading, "MainMenu");
    Logger::LogInfo("[Preloader] Tutorial not completed — launching tutorial level.", Tags::System);
    TutorialLevelLauncher::LaunchTutorial();
}
