// The run's owner: its state, score, lives and systems. One lives in the gameplay scene and serves one level; what outlives
// a level is in the RunSessionManager.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/GameplayEventBus.h"
#include "game/run/CollapseChaser.h"
#include "game/run/FallOutDetector.h"
#include "game/run/GameplayState.h"
#include "game/run/RunServices.h"
#include "game/ui/IUIManager.h"
#include <memory>
#include <optional>

class BackgroundManager;
class CollapseVisualController;
class CurrencyManager;
class CurrencyPickup;
class GameplayConfigSO;
class IPlayerController;
class IntroSequence;
class LevelConfigSO;
class LevelGenerator;
class PlayerPhysicsConfigSO;
class ScrollService;
class SpawnManager;
class SpeedController;

class GameplayManager final : public Component {
public:
    static inline Ref<GameplayManager> Instance;
    static inline Event<> OnGameplayManagerCreated;       // a new run manager is ready to be attached to

    // ---- how the run stands; written by the run only ----
    GameplayState State = GameplayState::None;
    int Score = 0, Lives = 0;                             // of this level
    float RunTime = 0;                                    // seconds of play in this level
    float PlayerTargetX = 0;                              // where the player stays while the world scrolls past
    GameplayEventBus Events;

    bool AllowsPlayerInput() const { return State == GameplayState::Playing || State == GameplayState::EndingApproach; }
    bool IsPreGamePhase() const;                          // hits don't count
    bool ShouldSimulateWorld() const;                     // segments, background and player move
    static bool IsSuspendedState(GameplayState state);    // game time stands still
    void RegisterStateListener(IGameplayStateListener* listener);
    void UnregisterStateListener(IGameplayStateListener* listener);

    // ---- its parts ----
    Ref<GameplayConfigSO> config;
    Ref<LevelConfigSO> levelConfig;
    Ref<IntroSequence> introSequence;                     // none: the run starts with the countdown
    Ref<BackgroundManager> backgroundManager;
    Ref<LevelGenerator> levelGenerator;
    Ref<ScrollService> scrollService;
    Ref<SpawnManager> spawnManager;
    FallOutDetector fallOutDetector;
    CollapseChaser collapseChaser;
    IPlayerController* GetPlayer() const { return _player.get(); }   // nullptr before it is spawned

    // ---- starting: called once each by the scene's bootstrapper ----
    GameMode CurrentGameMode = GameMode::LevelRun;
    std::optional<int> RandomSeed;                        // handed to the level generator
    void Bootstrap(GameplayConfigSO* config, IUIManager* screens);
    void InitializeAndStart();
    bool IsBootstrapped() const { return _bootstrapped; }

    // ---- from the screens ----
    void PauseGame();
    void ResumeGame();
    void RestartLevel();
    void ExitToMenuWithSave();
    void ContinueToNextLevel();

    // ---- score and distance ----
    int EffectiveScoreToAdvance() const;                  // the level's target; the largest int when it has none
    float ScoreProgress01() const;
    float GameplayDistance() const;                       // since the level's scoring began; 0 while it is off

    // ---- speed of the world ----
    float GlobalMoveSpeed() const;
    void SetGlobalMoveSpeed(float unitsPerSecond);
    void SetSpeedMultiplier(const std::string& key, float factor);
    void RemoveSpeedMultiplier(const std::string& key);
    float SpeedMultiplier(std::string_view key) const;   // 0 when there is none of that name

    // ---- lives ----
    int GetStartingLives() const;
    int GetMaxLives() const;
    void LoseLife(const std::string& cause);
    void KillPlayer(const std::string& reason);           // without a revive offer
    void AddLives(int amount);
    void SetLives(int value);                             // by a developer
    void GameOver();
    void OnLevelComplete();                               // the target is reached: the ending begins

    // ---- coins and gems of the run ----
    int LocalCoins() const;
    int LocalGems() const;
    void AddLocalCoins(int amount);
    void AddLocalGems(int amount);
    int SessionCoins() const;                             // as they will be paid out
    int SessionBaseCoins() const;
    int SessionScore() const;
    float SessionRunTime() const;

    // ---- the player's place ----
    void RegisterPlayer(IPlayerController* player);
    void TeleportPlayer(Vec3 place, bool giveInvincibility = false, float invincibilityDuration = 0, bool zeroVelocity = false);
    void SetPlayerPresent(bool present);                  // hidden and still while it is out of the level
    float FindFirstSegmentGroundY(float x);

    GameplayManager();
    ~GameplayManager() override;
    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationFocus(bool focused) override;
    void Describe(Fields& f);

private:
    const GameplayConfigSO& Tuning() const;               // the configuration, or a new one's values
    float ScrolledDistance() const;
    float LevelSpeedMultiplier() const;                   // of the run session

    // ---- GameplayManager.cpp ----
    void SetState(GameplayState newState);
    void UpdateScore();
    void UpdateDifficulty();
    void CheckAutoAdvance();
    void HandleCoinSpawned(int amount);
    void HandleCurrencyCollected(CurrencyPickup* pickup, GameObject* collector);

    // ---- GameplayManagerFlow.cpp ----
    void CreateSystems();
    float StartSpeed() const;
    void StartGame();
    void Proceed();                                       // after the choice of modifiers
    void StartIntro();
    void FinishIntro();
    void FollowPlayer();
    Routine ShowCountDownAfter(float realSeconds);
    void ShowCountDown();
    void OnCountdownCompleted();
    void TryGivePlayerControl();                          // once both intro and countdown are over
    void CreateCollapseVisual();
    std::function<void()> Callback(void (GameplayManager::*method)());
    void ShowScreen(const char* id, const ScreenArgs& args = {});
    void HideScreen(const char* id);
    bool HasScreen(const char* id) const { return _screens && _screens->HasScreen(id); }

    // ---- GameplayManagerSpawns.cpp ----
    void SpawnPlayer();
    float SpawnHeight() const;                            // of the player over the ground
    void HandleJumpCoin();

    // ---- GameplayManagerLives.cpp ----
    int ComputeDamage() const;
    void SetLivesInternal(int value, const std::string& cause);
    void ResolveZeroLives();
    void ShowContinueFlow();
    void AcceptContinue();
    void DeclineContinue();
    void PreparePlayerForRevive();
    void CompleteRevive();
    void HandleCollapseCaught();

    // ---- GameplayManagerEnding.cpp ----
    void HandleSegmentSpawned(GameObject* segment);
    void HandleSegmentRemoved(GameObject* segment);
    void HandleContentExhausted();
    void CheckLastEndingSegment();
    Routine CompleteLevel();
    void FinishEnding();
    void CancelEnding();
    void NextLevel();

    Ref<IUIManager> _screens;
    Ref<PlayerPhysicsConfigSO> _playerPhysics;
    Ref<IPlayerController> _player;
    Ref<CollapseVisualController> _collapseVisual;
    std::unique_ptr<CurrencyManager> _wallet;             // of this level's run
    std::unique_ptr<SpeedController> _speed;
    ScrollServiceAdapter _scroll;
    std::vector<Ref<IGameplayStateListener>> _stateListeners;

    bool _bootstrapped = false, _started = false;
    bool _introCompleted = false, _countdownCompleted = false;
    bool _scoringActive = false, _advanceTriggered = false;
    float _distanceAtLevelStart = 0;                      // scrolled when this level's scoring began
    bool _revivedThisLevel = false;
    std::string _gameOverReason = "no_lives";
    int _livesLostThisLevel = 0, _coinsSpawnedThisLevel = 0, _coinsCollectedThisLevel = 0;

    RoutineHandle _ending;                                // runs from the target to the next level
    Ref<GameObject> _lastEndingSegment;
};
