#include "game/run/GameplayManager.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "game/core/Logger.h"
#include "game/core/TimeManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pickups/CurrencyPickup.h"
#include "game/player/IPlayerController.h"
#include "game/player/PlayerPhysicsConfigSO.h"
#include "game/run/CollapseVisualController.h"
#include "game/run/GameDifficultyManager.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/RunSessionManager.h"
#include "game/run/SpawnManager.h"
#include "game/run/SpeedController.h"
#include <limits>
#include <utility>

COMPONENT(GameplayManager)

namespace {
constexpr float MaxStep = 0.1f;                           // seconds that one frame may count for
constexpr int NoTarget = std::numeric_limits<int>::max();
}

void GameplayManager::Describe(Fields& f) {
    FIELDS(levelConfig);
    SHOW(State, CurrentGameMode, Score, Lives, RunTime, PlayerTargetX, _livesLostThisLevel, _coinsSpawnedThisLevel, _coinsCollectedThisLevel,
         _revivedThisLevel, _gameOverReason, fallOutDetector);
}

GameplayManager::GameplayManager() = default;
GameplayManager::~GameplayManager() = default;

void GameplayManager::Awake() {
    if (Instance) return Destroy(gameObject);
    Instance = this;
}

void GameplayManager::OnEnable() {
    CurrencyPickup::OnCurrencyCollected.Add(this, &GameplayManager::HandleCurrencyCollected);
    CurrencyPickup::OnCoinSpawned.Add(this, &GameplayManager::HandleCoinSpawned);
}

void GameplayManager::OnDisable() {
    CurrencyPickup::OnCurrencyCollected.Remove(this, &GameplayManager::HandleCurrencyCollected);
    CurrencyPickup::OnCoinSpawned.Remove(this, &GameplayManager::HandleCoinSpawned);
}

void GameplayManager::OnDestroy() { if (_collapseVisual) Destroy(_collapseVisual->gameObject); }

// ---- states ----

bool GameplayManager::IsPreGamePhase() const {
    return State == GameplayState::Intro || State == GameplayState::PreGame || State == GameplayState::Continue;
}

bool GameplayManager::IsSuspendedState(GameplayState state) {
    return state == GameplayState::Paused || state == GameplayState::Continue || state == GameplayState::GameOver || state == GameplayState::LevelComplete;
}

bool GameplayManager::ShouldSimulateWorld() const { return State != GameplayState::None && !IsSuspendedState(State); }

void GameplayManager::RegisterStateListener(IGameplayStateListener* listener) {
    if (listener && std::ranges::find(_stateListeners, listener) == _stateListeners.end()) _stateListeners.push_back(listener);
}

void GameplayManager::UnregisterStateListener(IGameplayStateListener* listener) { std::erase(_stateListeners, listener); }

void GameplayManager::SetState(GameplayState newState) {
    if (newState == State) return;
    GameplayState oldState = std::exchange(State, newState);

    // One pause is asked for exactly while the run stays within the suspended states.
    bool wasSuspended = IsSuspendedState(oldState), isSuspended = IsSuspendedState(newState);
    if (TimeManager* time = TimeManager::Instance.get()) {
        if (isSuspended && !wasSuspended) time->PauseGame();
        if (wasSuspended && !isSuspended) time->ResumeGame();
    }

    // Scoring begins anew where play begins, and goes on after a pause.
    _scoringActive = newState == GameplayState::Playing;
    if (_scoringActive && oldState != GameplayState::Paused && oldState != GameplayState::Continue) _distanceAtLevelStart = ScrolledDistance();

    auto listeners = _stateListeners;
    for (auto& listener : listeners)
        if (listener) Guard("OnGameplayStateChanged", [&] { listener->OnGameplayStateChanged(newState); });
}

void GameplayManager::PauseGame() {
    if (State != GameplayState::Playing) return;
    SetState(GameplayState::Paused);
    Events.RaiseGamePaused();                             // the pause menu shows itself
}

void GameplayManager::ResumeGame() {
    if (State != GameplayState::Paused) return;
    SetState(GameplayState::Playing);
    Events.RaiseGameResumed();
}

// The player resumes from the pause menu, not by coming back. Where something else has stopped time already, nothing is lost.
void GameplayManager::OnApplicationPause(bool paused) { if (paused) OnApplicationFocus(false); }
void GameplayManager::OnApplicationFocus(bool focused) {
    if (!focused && !(TimeManager::Instance && TimeManager::Instance->IsPaused())) PauseGame();
}

// ---- the frame ----

void GameplayManager::Update() {
    if (!AllowsPlayerInput()) return;
    float deltaTime = std::min(Time::deltaTime, MaxStep);

    if (_speed) _speed->UpdateDynamicBase(RunTime, config.get(), LevelSpeedMultiplier());
    RunTime += deltaTime;
    if (_scoringActive) UpdateScore();
    UpdateDifficulty();
    if (CurrentGameMode != GameMode::Endless) CheckLastEndingSegment();
    bool worldEnds = levelGenerator && (levelGenerator->AreEndingSequencesActive() || levelGenerator->IsScrollFrozen());
    if (!worldEnds) collapseChaser.Tick(deltaTime, ScrolledDistance());
    fallOutDetector.Tick(*this, deltaTime);
}

void GameplayManager::UpdateScore() {
    if (!scrollService || !_player || fallOutDetector.IsInFallSequence()) return;
    int reached = int(std::floor(ScrolledDistance() - _distanceAtLevelStart));
    if (CurrentGameMode != GameMode::Endless) reached = std::min(reached, EffectiveScoreToAdvance());
    if (reached <= Score) return;

    int gained = reached - Score;
    Score = reached;
    if (auto* session = RunSessionManager::Instance.get()) session->AddScore(gained);
    Events.RaiseScoreChanged(Score);
    if (CurrentGameMode != GameMode::Endless) CheckAutoAdvance();
}

void GameplayManager::UpdateDifficulty() {
    auto* difficulty = GameDifficultyManager::Instance.get();
    if (!difficulty) return;
    float score = float(Score);
    difficulty->UpdateDifficulty(score, CurrentGameMode == GameMode::Endless ? difficulty->GetEndlessDifficultyProgress(score) : ScoreProgress01());
}

void GameplayManager::CheckAutoAdvance() {
    int target = EffectiveScoreToAdvance();
    if (_advanceTriggered || !config || !config->autoAdvanceOnScoreThreshold || target <= 0 || target == NoTarget || Score < target) return;
    Logger::LogInfo(Format("[GameplayManager] CheckAutoAdvance: Score={0}, Distance={1:F1}, threshold={2}", Score, ScrolledDistance(), target), Tags::System);
    _advanceTriggered = true;
    OnLevelComplete();
}

// ---- score and distance ----

float GameplayManager::ScrolledDistance() const { return scrollService ? scrollService->Distance() : 0; }
float GameplayManager::GameplayDistance() const { return _scoringActive ? std::max(0.f, ScrolledDistance() - _distanceAtLevelStart) : 0; }

int GameplayManager::EffectiveScoreToAdvance() const {
    if (!config || config->scoreToAdvance <= 0) return NoTarget;
    // A faster level is as much longer.
    return RoundHalfEven(float(config->scoreToAdvance) * LevelSpeedMultiplier() * GameplayModifierManager::Multiplier(GameplayModifierType::DistanceMultiplier));
}

float GameplayManager::ScoreProgress01() const {
    int target = EffectiveScoreToAdvance();
    return target <= 0 || target == NoTarget ? 0 : Clamp01(float(Score) / float(target));
}

// ---- speed ----

float GameplayManager::LevelSpeedMultiplier() const {
    auto* session = RunSessionManager::Instance.get();
    return session ? session->LevelSpeedMultiplier : 1;
}

float GameplayManager::GlobalMoveSpeed() const { return _speed ? _speed->EffectiveScrollSpeed() : 0; }
void GameplayManager::SetGlobalMoveSpeed(float unitsPerSecond) { if (_speed) _speed->SetBaseSpeed(unitsPerSecond); }
void GameplayManager::SetSpeedMultiplier(const std::string& key, float factor) { if (_speed) _speed->SetMultiplier(key, factor); }
float GameplayManager::SpeedMultiplier(std::string_view key) const { return _speed ? _speed->Multipliers().Of(key) : 0; }
void GameplayManager::RemoveSpeedMultiplier(const std::string& key) { if (_speed) _speed->RemoveMultiplier(key); }

// ---- coins and gems ----

// Counts what the level offered and what was taken of it; the currency itself knows where its amount goes.
void GameplayManager::HandleCoinSpawned(int amount) { _coinsSpawnedThisLevel += amount; }

void GameplayManager::HandleCurrencyCollected(CurrencyPickup* pickup, GameObject*) {
    CurrencyTypeSO* currency = pickup ? pickup->currencyType.get() : nullptr;
    if (!currency) return;
    if (dynamic_cast<CoinTypeSO*>(currency)) _coinsCollectedThisLevel += currency->amount;
    currency->ApplyCurrency(*this, currency->amount);
}

void GameplayManager::AddLocalCoins(int amount) {
    if (auto* session = RunSessionManager::Instance.get()) session->AddBaseCoins(amount);   // first: who hears of the coins asks for their sum
    if (_wallet) _wallet->AddCoins(amount);
}
void GameplayManager::AddLocalGems(int amount) { if (_wallet) _wallet->AddGems(amount); }
int GameplayManager::LocalCoins() const { return _wallet ? _wallet->Coins() : 0; }
int GameplayManager::LocalGems() const { return _wallet ? _wallet->Gems() : 0; }

int GameplayManager::SessionBaseCoins() const {
    auto* session = RunSessionManager::Instance.get();
    return session ? session->SessionBaseCoins : 0;
}
int GameplayManager::SessionCoins() const {
    auto* session = RunSessionManager::Instance.get();
    return session ? session->ComputeCoinsWithGlobalBonus(session->SessionBaseCoins) : 0;
}
int GameplayManager::SessionScore() const {
    auto* session = RunSessionManager::Instance.get();
    return session ? session->SessionScore : 0;
}
float GameplayManager::SessionRunTime() const {
    auto* session = RunSessionManager::Instance.get();
    return (session ? session->SessionRunTime : 0) + RunTime;
}
