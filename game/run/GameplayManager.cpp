#include "game/run/GameplayManager.h"
#include "engine/base/time.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/Note.h"
#include "game/core/RunResult.h"
#include "game/core/Saturate.h"
#include "game/core/TimeManager.h"
#include "game/core/calls.h"
#include "game/economy/CurrencyManager.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/level/ScrollService.h"
#include "game/level/SegmentTagSO.h"
#include "game/level/background/BackgroundManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pickups/CurrencyPickup.h"
#include "game/pickups/TreasureChest.h"
#include "game/powerups/PowerUpManager.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/CollapseVisualController.h"
#include "game/run/ContinueScreenArgs.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/RunAnalytics.h"
#include "game/run/RunSessionManager.h"
#include "game/run/SpawnManager.h"
#include "game/run/SpeedController.h"
#include "game/ui/ScreenNames.h"
#include "game/uifx/CurrencyFX.h"
#include <limits>
#include <utility>

COMPONENT(GameplayManager)

static RunSessionManager& Session() { return RunSessionManager::Ensure(); }

namespace {
constexpr float MaxStep = 0.1f;                           // seconds that one frame may count for
constexpr float SecuringInterval = 5;                     // seconds of play
constexpr int NoTarget = std::numeric_limits<int>::max();
}

void GameplayManager::Describe(Fields& f) {
    FIELDS(levelConfig, dimOverlay);
    SHOW(State, CurrentGameMode, Score, Lives, RunTime, PlayerTargetX, _coinsSpawnedThisLevel, _coinsCollectedThisLevel, fallOutDetector, collapseChaser);
    lives.Describe(f);
}

GameplayManager::GameplayManager() : _powerUps(std::make_unique<PowerUpManager>(*this)) {}
GameplayManager::~GameplayManager() = default;

void GameplayManager::Awake() {
    if (Instance) return Destroy(gameObject);
    Instance = this;
    _current = this;
    // Not later: the level's start is built before the scene is enabled.
    CurrencyPickup::OnCurrencyCollected.Add(this, &GameplayManager::HandleCurrencyCollected);
    CurrencyPickup::OnCoinSpawned.Add(this, &GameplayManager::HandleCoinSpawned);
    TreasureChest::OnTouched.Add(this, &GameplayManager::OnTreasureChestCollected);
}

void GameplayManager::OnDestroy() {
    _powerUps->ResetAll();                                // what they changed may outlive the run
    if (_collapseVisual) Destroy(_collapseVisual->gameObject);
}

// ---- starting ----

void GameplayManager::Bootstrap(GameplayConfigSO* cfg, IUIManager* screens) {
    if (_bootstrapped) return Logger::LogWarning("[GameplayManager] Already bootstrapped.");
    config = cfg;
    _screens = screens;
    ResolveLevel();
    BaseMoveSpeed = Tuning().baseMoveSpeed;
    if (config) ReviveInvincibility = config->reviveInvincibilityDuration;
    playerSpawner.ReadTemplate();
    CreateSystems();
    _bootstrapped = true;
    OnGameplayManagerCreated();
}

void GameplayManager::CreateSystems() {
    _wallet = std::make_unique<CurrencyManager>();
    if (Session().RunActive) _wallet->Reset(0, Session().SessionGems);
    _wallet->OnCurrencyChanged.Add(&Events, &GameplayEventBus::RaiseLocalCurrencyChanged);
    _wallet->OnCurrencyCollected.Add(&Events, &GameplayEventBus::RaiseCurrencyCollected);
    _powerUps->OnPowerUpCollected.Add(&Events, &GameplayEventBus::RaisePowerUpCollected);
    _powerUps->OnPowerUpActivated.Add(&Events, &GameplayEventBus::RaisePowerUpActivated);
    _powerUps->OnPowerUpDeactivated.Add(&Events, &GameplayEventBus::RaisePowerUpDeactivated);

    float speed = LevelSpeedMultiplier() * Tuning().baseMoveSpeed;
    if (Tuning().maxMoveSpeed > 0) speed = std::min(speed, Tuning().maxMoveSpeed);
    _speed = std::make_unique<SpeedController>(speed, &_scroll);
    spawnManager = gameObject->AddComponent<SpawnManager>();
    spawnManager->Initialize();
    scrollService = gameObject->AddComponent<ScrollService>();
    scrollService->Initialize(speed);
    RegisterStateListener(scrollService.get());

    backgroundManager = gameObject->AddComponent<BackgroundManager>();
    backgroundManager->Initialize(Tuning().backgroundManagerConfig.get(), nullptr, dimOverlay.get());

    levelGenerator = gameObject->AddComponent<LevelGenerator>();
    levelGenerator->categoryChances = Tuning().categoryChances;
    levelGenerator->OnSegmentSpawned.Add(this, &GameplayManager::CountSegment);
    ending.Watch(*levelGenerator);

    fallOutDetector.Configure(Tuning().fallOutConfig.get());

    collapseChaser.Configure(Tuning().collapseConfig.get());
    collapseChaser.OnPlayerCaught.Add(&lives, &RunLives::HandleCollapseCaught);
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

void GameplayManager::InitializeAndStart() {
    if (!_bootstrapped) return Logger::LogError("[GameplayManager] InitializeAndStart called before Bootstrap.");
    if (_started) return Logger::LogWarning("[GameplayManager] Runtime already started.");
    if (!config) return Logger::LogError("[GameplayManager] Missing GameplayConfigSO.");
    if (!config->playerPrefab) return Logger::LogError("[GameplayManager] Missing PlayerPrefab in GameplayConfigSO.");

    if (config->levelGeneratorConfig && levelConfig) levelGenerator->Initialize(config->levelGeneratorConfig.get(), levelConfig.get(), RandomSeed);
    else Logger::LogError("[GameplayManager] Missing LevelGeneratorConfig or LevelConfig!", Tags::LevelGenerator);

    start.Begin();
    _started = true;
}

// The first lesson, or what the player has chosen. Without such a level the scene's own is played.
void GameplayManager::ResolveLevel() {
    auto& content = GameManager::Content();
    if (rules.isLesson && content.tutorialLevelConfig) {
        levelConfig = content.tutorialLevelConfig;
        return Note(Tags::Tutorial, "[GameplayManager] Using tutorial level config.");
    }
    if (content.LevelCount() == 0 || !PlayerManager::Instance) return;
    auto* level = content.GetLevelByIndex(std::min(PlayerManager::Instance->SelectedLevel(), content.LevelCount() - 1));
    if (level && level->levelConfig) levelConfig = level->levelConfig;
    if (CurrentGameMode == GameMode::Endless && levelConfig && levelConfig->endless) levelConfig = levelConfig->endless;
}

bool GameplayManager::IsPlayerOnRoad() const { return AllowsPlayerInput() && !lives.IsCaught() && !fallOutDetector.IsInFallSequence(); }

void GameplayManager::StartChase() {
    const bool isFurtherAway = State == GameplayState::Playing && collapseChaser.NormalizedGap() >= 1;   // dashes may have won more than the full distance
    if (!rules.isChased || isFurtherAway) return;
    collapseChaser.Begin(ScrolledDistance());
    if (_collapseVisual) _collapseVisual->OnChaserBegin();
}

// ---- states ----

void GameplayManager::RegisterStateListener(IGameplayStateListener* listener) {
    if (listener && std::ranges::find(_stateListeners, listener) == _stateListeners.end()) _stateListeners.push_back(listener);
}

void GameplayManager::UnregisterStateListener(IGameplayStateListener* listener) { std::erase(_stateListeners, listener); }

void GameplayManager::SetState(GameplayState newState) {
    if (newState == State) return;
    GameplayState oldState = std::exchange(State, newState);
    IsResuming = false;

    // Pauses are counted: ask for one on the way into the suspended states, and give it back on the way out.
    bool wasSuspended = IsSuspendedState(oldState), isSuspended = IsSuspendedState(newState);
    if (TimeManager* time = TimeManager::Instance.get()) {
        if (isSuspended && !wasSuspended) time->PauseGame();
        if (wasSuspended && !isSuspended) time->ResumeGame();
    }

    // The first start of a level sets the origin of its distance. Whatever interrupts play later leaves it alone.
    if (newState != GameplayState::Playing) StopScoring();
    else if (std::exchange(_hasPlayed, true)) ResumeScoring();
    else StartScoring();

    auto listeners = _stateListeners;
    for (auto& listener : listeners)
        if (listener) Guard("OnGameplayStateChanged", [&] { listener->OnGameplayStateChanged(newState); });
}

void GameplayManager::PauseGame() {
    if (!AllowsPlayerInput() || lives.IsCaught()) return;   // a player who was caught has already lost
    _pausedState = State;
    SetState(GameplayState::Paused);
    Events.RaiseGamePaused();                             // the pause menu shows itself
    CurrencyFX::SettleAll();
    SecureRun();
}

void GameplayManager::CountDownToResume() {
    IsResuming = true;
    ShowScreen(ScreenNames::CountDown, Callback(this, &GameplayManager::ResumeGame));
}

void GameplayManager::ResumeGame() {
    if (State != GameplayState::Paused) return;
    SetState(_pausedState);
    Events.RaiseGameResumed();
}

// When the game goes to the background, the run pauses, unless something else has already stopped time.
void GameplayManager::OnApplicationPause(bool paused) {
    if (!paused) return;
    OnApplicationFocus(false);
    SecureEverything();
}
void GameplayManager::OnApplicationFocus(bool focused) {
    if (focused) return;
    if (std::exchange(IsResuming, false)) {               // back to the pause menu
        HideScreen(ScreenNames::CountDown);
        return Events.RaiseGamePaused();
    }
    _leftBeforePlay = IsPreGamePhase() && State != GameplayState::Continue;   // an ad for the revive sends the game to the background, too
    if (!(TimeManager::Instance && TimeManager::Instance->IsPaused())) PauseGame();
}

// A completed level has already reported what it gave, and before play begins there is nothing new.
void GameplayManager::SecureRun() {
    if (_result || State == GameplayState::LevelComplete || !Session().RunActive || !_hasPlayed || !PlayerManager::Instance) return;
    const RunResult run = SumUp(ending.IsWon() ? RunEnd::LevelComplete : RunEnd::Quit, "");
    if (ending.IsWon()) ending.SaveStars(run);
    if (!ending.HasTreasure()) PlayerManager::Instance->SecureRun(run);   // it has secured more: the loot that isn't collected yet
}

void GameplayManager::SecureEverything() {
    CurrencyFX::SettleAll();
    SecureRun();
    if (PlayerManager::Instance) PlayerManager::Instance->SavePlayerDataImmediateLocal();
}

// ---- the frame ----

void GameplayManager::Update() {
    if (!AllowsPlayerInput()) return;
    if (State == GameplayState::Playing && std::exchange(_leftBeforePlay, false)) return PauseGame();   // the player may not be back yet
    float deltaTime = std::min(Time::deltaTime, MaxStep);

    if (_speed) _speed->UpdateDynamicBase(RunTime, config.get(), LevelSpeedMultiplier());
    RunTime += deltaTime;
    if (_scoringActive) UpdateScore();
    UpdateDifficulty();
    if (CurrentGameMode != GameMode::Endless) ending.CheckSegments();
    bool worldEnds = levelGenerator && (levelGenerator->AreEndingSequencesActive() || levelGenerator->IsScrollFrozen());
    // The wall compares its own way with that of the world, which scrolls by the smoothed time. By any other, it would gain with every uneven frame.
    if (!worldEnds && !lives.IsCaught()) collapseChaser.Tick(std::min(Time::smoothDeltaTime, MaxStep), ScrolledDistance());
    if (!lives.IsCaught()) fallOutDetector.Tick(*this, deltaTime);   // it would bring back who is lost
    if (RunTime >= _securedAt + SecuringInterval) {
        _securedAt = RunTime;
        SecureRun();
    }
}

// After the player's step, in which the shield counts down its own time. A hack or a tip also stops power-ups on real time.
void GameplayManager::LateUpdate() {
    bool held = TimeManager::Instance && TimeManager::Instance->IsPaused();
    if (AllowsPlayerInput() && !held) _powerUps->Update(std::min(Time::deltaTime, MaxStep), std::min(Time::unscaledDeltaTime, MaxStep));
}

void GameplayManager::UpdateScore() {
    if (!scrollService || !GetPlayer() || fallOutDetector.IsInFallSequence()) return;
    const int reached = int(std::floor(ScrolledDistance() - _distanceAtLevelStart));
    if (reached > Score) AddScore(reached - Score);
}

void GameplayManager::UpdateDifficulty() {
    auto* difficulty = GameDifficultyManager::Instance.get();
    if (!difficulty) return;
    float score = float(Score);
    difficulty->UpdateDifficulty(score, CurrentGameMode == GameMode::Endless ? difficulty->GetEndlessDifficultyProgress(score) : ScoreProgress01());
}

void GameplayManager::CheckAutoAdvance() {
    int target = EffectiveScoreToAdvance();
    const bool mayAdvance = rules.advances && config && config->autoAdvanceOnScoreThreshold;
    const bool isReached = target > 0 && target != NoTarget && Score >= target;
    if (_advanceTriggered || !mayAdvance || !isReached) return;
    Note(Tags::System, "[GameplayManager] CheckAutoAdvance: Score={0}, Distance={1:F1}, threshold={2}", Score, ScrolledDistance(), target);
    _advanceTriggered = true;
    OnLevelComplete();
}

// ---- score and distance ----

void GameplayManager::StartScoring() {
    _distanceAtLevelStart = ScrolledDistance();
    _scoringActive = true;
}

void GameplayManager::AddScore(int value) {
    const bool isEndless = CurrentGameMode == GameMode::Endless;
    const int target = isEndless ? NoTarget : EffectiveScoreToAdvance();
    if (value <= 0 || Score >= target) return;
    const int before = std::exchange(Score, std::min(SaturatingAdd(Score, value), target));
    Session().AddScore(Score - before);
    Events.RaiseScoreChanged(Score);
    if (!isEndless) CheckAutoAdvance();
}

void GameplayManager::SetScore(int value) {
    Score = value;
    Events.RaiseScoreChanged(Score);
}

float GameplayManager::GameplayDistance() const { return _scoringActive ? std::max(0.f, ScrolledDistance() - _distanceAtLevelStart) : 0; }

int GameplayManager::EffectiveScoreToAdvance() const {
    if (!config || config->scoreToAdvance <= 0) return NoTarget;
    return RoundHalfEven(config->LevelDistance(LevelSpeedMultiplier()) * GameplayModifierManager::Multiplier(GameplayModifierType::DistanceMultiplier));
}

float GameplayManager::ScoreProgress01() const {
    int target = EffectiveScoreToAdvance();
    return target <= 0 || target == NoTarget ? 0 : Clamp01(float(Score) / float(target));
}

// ---- speed ----

float GameplayManager::LevelSpeedMultiplier() const {
    const float ofRun = Session().RunActive ? Session().LevelSpeedMultiplier : 1;   // until a run begins, the session tells of the last one
    return ofRun * (levelConfig ? levelConfig->speed : 1);
}

float GameplayManager::GlobalMoveSpeed() const { return _speed ? _speed->EffectiveScrollSpeed() : 0; }
void GameplayManager::SetGlobalMoveSpeed(float unitsPerSecond) { if (_speed) _speed->SetBaseSpeed(unitsPerSecond); }
void GameplayManager::SetSpeedMultiplier(std::string_view key, float factor) { if (_speed) _speed->SetMultiplier(key, factor); }
float GameplayManager::SpeedMultiplier(std::string_view key) const { return _speed ? _speed->Multipliers().Of(key) : 0; }
void GameplayManager::RemoveSpeedMultiplier(std::string_view key) { if (_speed) _speed->RemoveMultiplier(key); }
void GameplayManager::ClearSpeedMultipliers() { if (_speed) _speed->ClearMultipliers(); }

// ---- coins and gems ----

// Counts the coins that the level has offered.
void GameplayManager::HandleCoinSpawned(int amount) { _coinsSpawnedThisLevel += amount; }

void GameplayManager::HandleCurrencyCollected(CurrencyPickup* pickup, GameObject*) {
    CurrencyTypeSO* currency = pickup ? pickup->currencyType.get() : nullptr;
    if (!currency) return;
    if (dynamic_cast<CoinTypeSO*>(currency)) _coinsCollectedThisLevel += currency->amount;
    if (currency->id != "coin" && currency->id != "super_coin") return currency->ApplyCurrency(*this, currency->amount);
    // Coins are credited on arrival. No flight outlives its run, so `Current()` is the right one.
    auto arrive = [currency] { if (auto* run = Current()) currency->ApplyCurrency(*run, currency->amount); };
    FlyCoins(pickup->gameObject->Position(), GameplayModifierManager::CoinsFor(currency->amount), currency->icon.get(), arrive);
}

void GameplayManager::FlyCoins(Vec3 from, int shown, Sprite* icon, std::function<void()> onArrival) {
    CurrencyFX::PlayCoinsFromWorld(from, shown, icon, Tuning().Vfx().coinPickupFxConfig.get(), nullptr, std::move(onArrival));
}

void GameplayManager::AddLocalCoins(int amount) {
    Session().AddBaseCoins(amount);   // first, as handlers of the wallet's event read this sum
    if (_wallet) _wallet->AddCoins(amount);
}
void GameplayManager::AddLocalGems(int amount) {
    Session().AddGems(amount);
    if (_wallet) _wallet->AddGems(amount);
}
int GameplayManager::LocalCoins() const { return _wallet ? _wallet->Coins() : 0; }
int GameplayManager::LocalGems() const { return _wallet ? _wallet->Gems() : 0; }

int GameplayManager::SessionBaseCoins() const { return Session().SessionBaseCoins; }
int GameplayManager::SessionCoins() const { return Session().ComputeCoinsWithGlobalBonus(SessionBaseCoins()); }
int GameplayManager::SessionScore() const { return Session().SessionScore; }
float GameplayManager::SessionRunTime() const { return Session().SessionRunTime + RunTime; }

// Updates the run session's statistics of segments.
void GameplayManager::CountSegment(GameObject* segment) {
    auto& session = Session();
    session.IncrementSegmentsSpawned();
    auto data = segment->GetComponent<LevelSegment>();
    if (!data || !data->segmentTag) return;
    auto* sequences = levelGenerator->SequenceController();
    session.TrackHardStreak(sequences ? sequences->ConsecutiveHard() : 0);
    if (data->segmentTag->IsBreather()) session.IncrementBreathers();
    session.SetCurrentSegment(data->segmentTag->name, levelGenerator->GetPrefabName(segment));
}

// ---- the end ----

LevelStarConfigSO* GameplayManager::GetStarConfigForLevel(int levelIndex) {
    auto* level = GameManager::Content().GetLevelByIndex(levelIndex);
    return level ? level->starConfig.get() : nullptr;
}

std::vector<std::string> GameplayManager::GetLevelNames() {
    std::vector<std::string> names;
    for (const LevelInfoSO* level : GameManager::Content().Levels())
        if (level->levelConfig && !level->levelConfig->name.empty()) names.push_back(level->levelConfig->name);
    return names;
}

RunResult GameplayManager::CollectResult(RunEnd end, const std::string& reason) {
    CurrencyFX::SettleAll();
    return SumUp(end, reason);
}

LevelRunStarContext GameplayManager::LevelSoFar() const {
    return {.coinsCollected = _coinsCollectedThisLevel, .totalCoinsAvailable = _coinsSpawnedThisLevel,
            .livesLost = lives.LostThisLevel(), .runTime = RunTime, .levelIndex = PlayerManager::Instance ? PlayerManager::Instance->SelectedLevel() : -1};
}

RunResult GameplayManager::SumUp(RunEnd end, const std::string& reason) const {
    const bool completed = end == RunEnd::LevelComplete || ending.IsWon();
    const auto* player = PlayerManager::Instance.get();
    const ModeStatsEntry* stats = player ? player->GetModeStats(CurrentGameMode) : nullptr;
    const bool missedGate = !completed && CurrentGameMode != GameMode::Endless && EffectiveScoreToAdvance() != NoTarget;
    RunResult result{
        .end = end,
        .reason = reason,
        .runIsOver = end != RunEnd::LevelComplete || !rules.advances,
        .reports = rules.reports,
        .mode = CurrentGameMode,
        .levelName = levelConfig ? levelConfig->name : "unknown",
        .level = ending.WonLevel().value_or(LevelSoFar()),
        .distance = _hasPlayed ? std::max(0.f, ScrolledDistance() - _distanceAtLevelStart) : 0,
        .metresToGate = missedGate ? std::optional(std::max(0, EffectiveScoreToAdvance() - Score)) : std::nullopt,
        .recordBefore = stats ? stats->bestDistance : 0,
        .gems = LocalGems(),
        .score = SessionScore(),
        .baseCoins = SessionBaseCoins(),
        .coins = SessionCoins(),
        .runTime = SessionRunTime(),
        .modifierImpact = start.ModifierImpact, .modifiersUsed = start.ModifiersUsed};
    const auto& session = Session();
    result.runId = session.RunId;
    result.levelsCompleted = session.LevelsCompleted + completed;
    result.livesLost = session.TotalLivesLost;
    result.segmentsSpawned = session.TotalSegmentsSpawned;
    result.hardStreak = session.MaxHardStreak;
    result.breathers = session.TotalBreathers;
    return result;
}

RunResult GameplayManager::Result() { return _result ? *_result : CollectResult(RunEnd::Quit, ""); }

// Only the first call counts, as the handlers of `OnResult` pay for the run.
void GameplayManager::EndRun(const RunResult& result) {
    if (_result) return;
    _result = std::make_unique<const RunResult>(result);
    _powerUps->ResetAll();
    if (GameplayModifierManager::Instance) GameplayModifierManager::Instance->Clear();
    Session().EndRun();
    RunAnalytics::TellRunEnd(result);
    OnResult(result);
}

// ---- screens ----

// In the middle of a level the run keeps its coins and lives, and the metres and the time of this try count. On the way to the gate
// the level is won already, and counts as well.
void GameplayManager::RestartLevel() {
    if (State == GameplayState::Paused && !_result) {
        RunResult tried = CollectResult(RunEnd::Quit, "restart");
        tried.runIsOver = false;
        _distanceAtLevelStart = ScrolledDistance();       // counted
        const float seconds = std::exchange(RunTime, 0.f);
        if (tried.level.completed) Session().AddLevelCompleted(seconds); else Session().AddRunTime(seconds);
        OnResult(tried);
    }
    HideScreen(ScreenNames::HUD);
    ShowScreen(ScreenNames::Loading, World::SceneName());
}

// From the pause menu. The run stays paused behind the summary.
void GameplayManager::ExitToMenuWithSave() {
    RunResult result = CollectResult(RunEnd::Quit, "quit");
    StopScoring();
    if (TimeManager::Instance) TimeManager::Instance->ResetTimeScale();
    ending.Cancel();
    EndRun(result);
    petSpawner.Remove(false);
    ShowScreen(ScreenNames::Summary);
    HideScreen(ScreenNames::HUD);
}

// A run never waits for a screen that isn't there.
void GameplayManager::ShowScreen(const char* id, const ScreenArgs& args) {
    if (HasScreen(id)) return _screens->Show(id, args);
    if (auto* callback = args.As<std::function<void()>>()) (*callback)();
    if (auto* offer = args.As<ContinueScreenArgs>()) offer->OnTimeoutOrCancel();
    if (id == std::string_view(ScreenNames::Loading)) World::LoadScene(*args.As<std::string>());
}

void GameplayManager::HideScreen(const char* id) {
    if (HasScreen(id)) _screens->Hide(id);
}
