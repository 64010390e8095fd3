// The run's owner: its state, score and systems. One lives in the gameplay scene and serves one level; what outlives a level
// is in the RunSessionManager. What it does not do itself lies in its parts, each with its own state.
#pragma once
#include "engine/scene/component.h"
#include "game/core/IRun.h"
#include "game/core/IUIManager.h"
#include "game/run/CollapseChaser.h"
#include "game/run/DebugConfigSO.h"
#include "game/run/FallOutDetector.h"
#include "game/run/LevelEnding.h"
#include "game/run/LevelStart.h"
#include "game/run/PetSpawner.h"
#include "game/run/PlayerSpawner.h"
#include "game/run/RunLives.h"
#include "game/run/RunRules.h"
#include "game/run/SpeedController.h"
#include <memory>

class BackgroundManager;
class CanvasGroup;
class CollapseVisualController;
class CurrencyManager;
class CurrencyPickup;
class GameplayConfigSO;
class IntroSequence;
class LevelConfigSO;
class LevelGenerator;
class LevelStarConfigSO;
class PowerUpManager;
class ScrollService;
class SpawnManager;
class Sprite;
class TreasureChest;
enum class RunEnd : int;

class GameplayManager final : public Component, public IRun {
public:
    static inline Ref<GameplayManager> Instance;

    // ---- its parts ----
    Ref<GameplayConfigSO> config;
    Ref<LevelConfigSO> levelConfig;
    Ref<CanvasGroup> dimOverlay;                          // it lies between the city and the road. Without it, nothing darkens the city
    Ref<IntroSequence> introSequence;                     // without it, the run starts with the countdown
    Ref<BackgroundManager> backgroundManager;
    Ref<LevelGenerator> levelGenerator;
    Ref<ScrollService> scrollService;
    Ref<SpawnManager> spawnManager;
    LevelStart start{*this};
    PlayerSpawner playerSpawner{*this};
    PetSpawner petSpawner{*this};
    RunLives lives{*this};
    LevelEnding ending{*this};
    FallOutDetector fallOutDetector;
    CollapseChaser collapseChaser;
    DebugManager debug;

    // ---- starting: called once each by the scene's bootstrapper ----
    RunRules rules;
    void Bootstrap(GameplayConfigSO* config, IUIManager* screens);
    void InitializeAndStart();
    bool IsBootstrapped() const { return _bootstrapped; }

    // ---- from the screens ----
    void PauseGame();
    void ResumeGame();
    void CountDownToResume();                             // a player who leaves the game meanwhile gets back to the pause menu
    void RestartLevel();
    void ExitToMenuWithSave();
    void ContinueToNextLevel() { ending.ContinueToNextLevel(); }
    void CommitAndSaveRunProgress() { ending.LeaveRun(); }   // called after a completed level, when the player goes to the menu

    bool IsPlayerOnRoad() const;                          // he can act, the wall hasn't caught him, and he isn't falling out of the level

    // ---- score and distance ----
    int EffectiveScoreToAdvance() const;                  // the level's target; the largest int when it has none
    float ScoreProgress01() const override;
    float GameplayDistance() const;                       // counts from where the level's scoring began. 0 while scoring is off
    void AddScore(int value);                             // the score stops at the level's target, which ends the level
    void SetScore(int value);                             // only the displayed value: it neither changes the run's total score nor ends the level
    void StartScoring();                                  // scoring begins at the present place
    void ResumeScoring() { _scoringActive = true; }       // goes on from where scoring began
    void StopScoring() { _scoringActive = false; }

    // ---- speed of the world ----
    float GlobalMoveSpeed() const;
    void SetGlobalMoveSpeed(float unitsPerSecond);
    void SetSpeedMultiplier(std::string_view key, float factor) override;
    void RemoveSpeedMultiplier(std::string_view key) override;
    void ClearSpeedMultipliers();
    float SpeedMultiplier(std::string_view key) const;    // returns 0 if there is none of that name

    // ---- lives ----
    int GetStartingLives() const { return lives.Starting(); }
    int GetMaxLives() const { return lives.Max(); }
    void LoseLife(const std::string& cause) override { lives.Lose(cause); }
    void KillPlayer(const std::string& reason) { lives.Kill(reason); }   // the player gets no revive offer
    void AddLives(int amount) override { lives.Add(amount); }
    void SetLives(int value) { lives.Set(value); }        // called by a developer's tool
    void GameOver() { lives.GameOver(); }
    void OnLevelComplete() { ending.Begin(); }            // called when the target is reached
    void OnTreasureChestCollected(GameObject* player, TreasureChest* chest) { ending.OpenTreasure(player, chest); }

    // ---- coins and gems of the run ----
    int LocalCoins() const;
    int LocalGems() const;
    void AddLocalCoins(int amount) override;
    void FlyCoins(Vec3 from, int shown, Sprite* icon, std::function<void()> onArrival);   // lets coins fly to their counter
    void AddLocalGems(int amount) override;
    int SessionCoins() const;                             // the coins as they will be paid out
    int SessionBaseCoins() const;
    int SessionScore() const;
    float SessionRunTime() const;
    static LevelStarConfigSO* GetStarConfigForLevel(int levelIndex);   // nullptr: that level gives no stars
    static std::vector<std::string> GetLevelNames();      // the names of all levels' configurations
    RunResult Result();                                   // how the run ended. Before that, how it stands, with the coins that still fly

    // ---- what the player has picked up ----
    PowerUpManager& PowerUps() const override { return *_powerUps; }

    // ---- the player ----
    IPlayerController* GetPlayer() const override { return playerSpawner.Player(); }
    void RegisterPlayer(IPlayerController* player) override { playerSpawner.Register(player); }
    void TeleportPlayer(Vec3 place, bool giveInvincibility = false, float invincibilityDuration = 0, bool zeroVelocity = false) override {
        playerSpawner.Teleport(place, giveInvincibility, invincibilityDuration, zeroVelocity);
    }
    void SetPlayerPresent(bool present) override { playerSpawner.SetPresent(present); }
    float FindFirstSegmentGroundY(float x) { return playerSpawner.FindGroundY(x); }

    // ---- for developers: marks that show whether player and pet are on the ground ----
    bool ShowPlayerGroundedIndicator() const override { return !debug.DebugConfig || debug.DebugConfig->ShowPlayerIsGroundedIndicator; }
    bool ShowPetGroundedIndicator() const override { return !debug.DebugConfig || debug.DebugConfig->ShowPetIsGroundedIndicator; }

    // ---- for its parts ----
    const GameplayConfigSO& Tuning() const;               // without a configuration, these are the defaults
    void SetState(GameplayState newState);
    void RegisterStateListener(IGameplayStateListener* listener) override;
    void UnregisterStateListener(IGameplayStateListener* listener) override;
    void StartChase() override;                           // starts at the full distance, if the rules include a chase
    LevelRunStarContext LevelSoFar() const;
    RunResult CollectResult(RunEnd end, const std::string& reason);   // to be called before anything is cleaned up. Coins that still fly arrive at once
    void EndRun(const RunResult& result);
    void SecureRun();                                     // saves the run in case the game is killed in play. Coins that are still flying wait for the next time
    bool HasScreen(const char* id) const { return _screens && _screens->HasScreen(id); }
    void ShowScreen(const char* id, const ScreenArgs& args = {});
    void HideScreen(const char* id);
    // A callback that does nothing once the run is over or destroyed, as a screen may keep it for longer.
    template <class Part> std::function<void()> Callback(Part* part, void (Part::*method)()) {
        return [run = Ref(this), part, method] { if (run && !run->_result) (part->*method)(); };
    }

    GameplayManager();
    ~GameplayManager() override;
    void Awake() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationFocus(bool focused) override;
    void OnApplicationQuit() override { SecureEverything(); }
    void Describe(Fields& f);

private:
    void ResolveLevel();
    void CreateSystems();
    void CreateCollapseVisual();
    float LevelSpeedMultiplier() const;                   // the factor of the run session, times that of the level
    void UpdateScore();
    void UpdateDifficulty();
    void CheckAutoAdvance();
    void CountSegment(GameObject* segment);
    void SecureEverything();                              // saves everything, in case the game is killed in the background
    RunResult SumUp(RunEnd end, const std::string& reason) const;
    void HandleCoinSpawned(int amount);
    void HandleCurrencyCollected(CurrencyPickup* pickup, GameObject* collector);

    Ref<IUIManager> _screens;
    Ref<CollapseVisualController> _collapseVisual;
    std::unique_ptr<CurrencyManager> _wallet;             // the coins and gems of this level's run
    ScrollServiceAdapter _scroll;
    std::unique_ptr<SpeedController> _speed;
    std::unique_ptr<PowerUpManager> _powerUps;
    std::vector<Ref<IGameplayStateListener>> _stateListeners;

    bool _bootstrapped = false, _started = false;
    bool _scoringActive = false, _hasPlayed = false, _advanceTriggered = false;
    bool _leftBeforePlay = false;                         // true if the game went to the background before play began
    float _securedAt = 0;                                 // RunTime when the run was last saved in play
    GameplayState _pausedState = GameplayState::Playing;  // the state to which a pause returns
    float _distanceAtLevelStart = 0;                      // what had scrolled by when this level's scoring began
    int _coinsSpawnedThisLevel = 0, _coinsCollectedThisLevel = 0;
    std::unique_ptr<const RunResult> _result;             // once the run has ended
};
