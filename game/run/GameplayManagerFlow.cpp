// How a level starts: the run's systems, the level, the player, the countdown, and control handed over.
#include "engine/scene/world.h"
#include "game/camera/CameraManager.h"
#include "game/camera/IntroSequence.h"
#include "game/core/Logger.h"
#include "game/core/TimeManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/ScrollService.h"
#include "game/level/background/BackgroundManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerController.h"
#include "game/player/PlayerPhysicsConfigSO.h"
#include "game/player/PlayerVfxController.h"
#include "game/run/CollapseVisualController.h"
#include "game/run/ContinueScreenArgs.h"
#include "game/run/FallOutConfigSO.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/run/SpawnManager.h"
#include "game/run/SpeedController.h"
#include "game/ui/IUIManager.h"

static constexpr float UsualCameraZ = -10;

void GameplayManager::Bootstrap(GameplayConfigSO* cfg, IUIManager* screens) {
    if (_bootstrapped) return Logger::LogWarning("[GameplayManager] Already bootstrapped.");
    config = cfg;
    _screens = screens;

    const auto* playerTemplate = config && config->playerPrefab ? config->playerPrefab->Get<PlayerController>() : nullptr;
    if (playerTemplate) _playerPhysics = playerTemplate->PhysicsConfigAsset();
    PlayerTargetX = _playerPhysics ? _playerPhysics->playerTargetX : 0;

    CreateSystems();
    _bootstrapped = true;
    OnGameplayManagerCreated();
}

void GameplayManager::CreateSystems() {
    _wallet = std::make_unique<CurrencyManager>();
    _wallet->OnCurrencyChanged.Add(&Events, &GameplayEventBus::RaiseLocalCurrencyChanged);
    _wallet->OnCurrencyCollected.Add(&Events, &GameplayEventBus::RaiseCurrencyCollected);

    float speed = StartSpeed();
    _speed = std::make_unique<SpeedController>(speed, &_scroll);
    spawnManager = gameObject->AddComponent<SpawnManager>();
    spawnManager->Initialize();
    scrollService = gameObject->AddComponent<ScrollService>();
    scrollService->Initialize(speed);

    backgroundManager = gameObject->AddComponent<BackgroundManager>();
    backgroundManager->Initialize(Tuning().backgroundManagerConfig.get());

    levelGenerator = gameObject->AddComponent<LevelGenerator>();
    levelGenerator->OnSegmentSpawned.Add(this, &GameplayManager::HandleSegmentSpawned);
    levelGenerator->OnSegmentRemoved.Add(this, &GameplayManager::HandleSegmentRemoved);
    levelGenerator->OnContentExhausted.Add(this, &GameplayManager::HandleContentExhausted);

    fallOutDetector.Configure(Tuning().fallOutConfig.get());

    collapseChaser.Configure(Tuning().collapseConfig.get());
    collapseChaser.OnPlayerCaught.Add(this, &GameplayManager::HandleCollapseCaught);
    collapseChaser.OnGapChanged.Add(&Events, &GameplayEventBus::RaiseCollapseGapChanged);
    collapseChaser.OnWarningChanged.Add(&Events, &GameplayEventBus::RaiseCollapseWarningChanged);
    collapseChaser.OnCriticalChanged.Add(&Events, &GameplayEventBus::RaiseCollapseCriticalChanged);
    if (Tuning().collapseConfig) CreateCollapseVisual();
}

void GameplayManager::CreateCollapseVisual() {
    auto* source = Tuning().collapseConfig->visualPrefab.get();
    if (!source) { _collapseVisual = CollapseVisualController::CreateDefault(&collapseChaser); return; }
    GameObject* visual = Instantiate(source);
    _collapseVisual = visual->GetComponent<CollapseVisualController>();
    if (_collapseVisual) return _collapseVisual->Initialize(&collapseChaser);
    Logger::LogWarning("[GameplayManager] CollapseConfig.VisualPrefab has no CollapseVisualController!", Tags::System);
    Destroy(visual);
}

const GameplayConfigSO& GameplayManager::Tuning() const {
    static const GameplayConfigSO defaults;
    return config ? *config : defaults;
}

float GameplayManager::StartSpeed() const { return LevelSpeedMultiplier() * Tuning().baseMoveSpeed; }

void GameplayManager::InitializeAndStart() {
    if (!_bootstrapped) return Logger::LogError("[GameplayManager] InitializeAndStart called before Bootstrap.");
    if (_started) return Logger::LogWarning("[GameplayManager] Runtime already started.");
    if (!config) return Logger::LogError("[GameplayManager] Missing GameplayConfigSO.");
    if (!config->playerPrefab) return Logger::LogError("[GameplayManager] Missing PlayerPrefab in GameplayConfigSO.");

    if (config->levelGeneratorConfig && levelConfig) levelGenerator->Initialize(config->levelGeneratorConfig.get(), levelConfig.get(), RandomSeed);
    else Logger::LogError("[GameplayManager] Missing LevelGeneratorConfig or LevelConfig!", Tags::LevelGenerator);

    StartGame();
    _started = true;
}

// The same for the first level of a run and for every later one: the run session tells them apart.
void GameplayManager::StartGame() {
    if (TimeManager::Instance) TimeManager::Instance->ResetTimeScale();
    auto* session = RunSessionManager::Ensure();
    if (!session->RunActive) session->BeginRun();
    Lives = session->HasPreservedLives() ? session->SessionLives : GetStartingLives();
    Events.RaiseScoreChanged(Score);
    Events.RaiseLivesChanged(Lives);

    backgroundManager->Apply(levelConfig.get());
    if (levelConfig) levelConfig->ApplyPostProcessing();

    if (CurrentGameMode == GameMode::Modifiers && HasScreen("ModifierSelect")) ShowScreen("ModifierSelect", Callback(&GameplayManager::Proceed));
    else Proceed();
}

void GameplayManager::Proceed() {
    Guard("SpawnPlayer", [&] { SpawnPlayer(); });         // without a player the rest still starts
    SetState(GameplayState::PreGame);
    Events.RaiseGameStarted();
    StartIntro();
}

// The camera comes in while the character appears. The countdown begins so early that both end together.
void GameplayManager::StartIntro() {
    auto* effects = _player ? _player->FindComponent<PlayerVfxController>() : nullptr;
    const IntroSettingsSO* intro = introSequence ? introSequence->settings.get() : nullptr;
    auto* cameras = CameraManager::Instance.get();
    _introCompleted = _countdownCompleted = false;
    if (!intro || !intro->enabled) {
        if (cameras) {                                    // the last scene may have ended in the middle of a movement
            cameras->SetState(CameraState::Gameplay);
            cameras->SetZoomImmediate(cameras->BaseZ());
        }
        FollowPlayer();
        if (intro) introSequence->Play(0, effects, {});
        _introCompleted = true;
        return ShowCountDown();
    }
    SetState(GameplayState::Intro);
    Events.RaiseIntroStarted();
    StartRoutine(ShowCountDownAfter(intro->delay + intro->duration - Tuning().countdownReadyDuration));
    if (cameras) cameras->SetState(CameraState::Intro);
    introSequence->Play(cameras && cameras->Settings() ? cameras->BaseZ() : UsualCameraZ, effects, Callback(&GameplayManager::FinishIntro));
}

void GameplayManager::FinishIntro() {
    Events.RaiseIntroCompleted();
    if (auto* cameras = CameraManager::Instance.get()) cameras->SetState(CameraState::Gameplay);
    FollowPlayer();
    _introCompleted = true;
    if (!_countdownCompleted) SetState(GameplayState::PreGame);
    TryGivePlayerControl();
}

void GameplayManager::FollowPlayer() {
    if (auto* cameras = CameraManager::Instance.get(); cameras && _player) cameras->SetFollowTarget(_player->SceneObject(), true);
}

Routine GameplayManager::ShowCountDownAfter(float realSeconds) {
    if (realSeconds > 0) co_await RealSeconds{realSeconds};
    ShowCountDown();
}

void GameplayManager::ShowCountDown() { ShowScreen("CountDown", Callback(&GameplayManager::OnCountdownCompleted)); }

void GameplayManager::OnCountdownCompleted() {
    _countdownCompleted = true;
    TryGivePlayerControl();
}

void GameplayManager::TryGivePlayerControl() {
    if (!_introCompleted || !_countdownCompleted) return;
    SetState(GameplayState::Playing);
    if (GameplayModifierManager::Active(GameplayModifierType::InvincibleStart) && _player)
        _player->SetInvincible(GameplayModifierManager::Instance->GetModifier(GameplayModifierType::InvincibleStart)->value);
    collapseChaser.Begin(ScrolledDistance());
    if (_collapseVisual) _collapseVisual->OnChaserBegin();
    Events.RaisePlayerControlEnabled();
}

// ---- screens ----

// A callback that a screen may keep for longer than the run lives.
std::function<void()> GameplayManager::Callback(void (GameplayManager::*method)()) {
    return [run = Ref(this), method] { if (run) (run.get()->*method)(); };
}

// A run never waits for a screen that isn't there.
void GameplayManager::ShowScreen(const char* id, const ScreenArgs& args) {
    if (HasScreen(id)) return _screens->Show(id, args);
    if (auto* callback = args.As<std::function<void()>>()) (*callback)();
    if (auto* offer = args.As<ContinueScreenArgs>()) offer->OnTimeoutOrCancel();
    if (id == std::string_view("Loading")) World::LoadScene(World::SceneName());
}

void GameplayManager::HideScreen(const char* id) {
    if (HasScreen(id)) _screens->Hide(id);
}
