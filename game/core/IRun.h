// The run's interface for the folders below it: its state, player and events, and the few calls they need. The run manager is the
// only implementation. The folders below only read the fields; those above also set IsEdited, CurrentGameMode and RandomSeed.
//
//     auto* run = IRun::Current();
//     if (!run || !run->ShouldSimulateWorld()) return;
//
// For the movement of the world see game/level/ScrollService.h.
#pragma once
#include "game/core/GameplayErrorHandler.h"
#include "game/core/GameplayEventBus.h"
#include "game/core/GameplayState.h"
#include <optional>

// Keys for SetSpeedMultiplier. The collapse falls behind during a dash, but keeps pace with a push. A push backwards slows the road.
constexpr const char* DashSpeedKey = "DashCameraFollow";  // during a dash
constexpr const char* PushSpeedKey = "Pushed";            // after a throw along the road

class IPlayerController;
class PowerUpManager;
struct RunResult;

class IRun {
public:
    static IRun* Current() { return _current.get(); }     // nullptr: there is none
    static inline Event<> OnGameplayManagerCreated;       // raised when there is a new run, whose events can be subscribed to
    static inline Event<const RunResult&> OnResult;       // raised when a level or a run has ended

    GameplayState State = GameplayState::None;
    GameMode CurrentGameMode = GameMode::LevelRun;
    int Score = 0, Lives = 0;                             // both count in this level
    float RunTime = 0;                                    // seconds of play in this level
    float PlayerTargetX = 0;                              // where the player stays while the world scrolls past
    float BaseMoveSpeed = 8;                              // the speed of the world, from the run's tuning
    bool IsResuming = false;                              // the run is still paused, but the countdown to play has begun
    bool IsEdited = false;                                // the player is placing something in the level: his touches aren't gestures
    std::optional<float> ReviveInvincibility;             // seconds. Empty without a configuration
    static inline std::optional<int> RandomSeed;          // shapes all levels from the next one on. None: each level has its own
    GameplayEventBus Events;
    GameplayErrorHandler ErrorHandler;

    bool AllowsPlayerInput() const { return State == GameplayState::Playing || State == GameplayState::EndingApproach; }
    bool IsPreGamePhase() const;                          // true while hits don't count
    bool ShouldSimulateWorld() const;                     // true while segments, background and player move
    static bool IsSuspendedState(GameplayState state);    // true for states in which game time stands still

    // ---- calls ----
    virtual void RegisterStateListener(IGameplayStateListener* listener) = 0;   // it is told of each change of State, until it is destroyed
    virtual void UnregisterStateListener(IGameplayStateListener* listener) = 0;
    virtual IPlayerController* GetPlayer() const = 0;     // nullptr before it is spawned
    virtual float ScoreProgress01() const = 0;            // progress towards the level's target
    virtual void RegisterPlayer(IPlayerController* player) = 0;
    virtual void LoseLife(const std::string& cause) = 0;
    virtual void AddLives(int amount) = 0;
    virtual void StartChase() = 0;                        // restarts the collapse at its full distance; in play only if it is nearer
    virtual PowerUpManager& PowerUps() const = 0;
    virtual void TeleportPlayer(Vec3 place, bool giveInvincibility = false, float invincibilityDuration = 0, bool zeroVelocity = false) = 0;
    virtual void SetPlayerPresent(bool present) = 0;      // without `present`, he and his pet are hidden and stand still, while he is out of the level
    virtual void SetSpeedMultiplier(std::string_view key, float factor) = 0;   // changes the speed of the world
    virtual void RemoveSpeedMultiplier(std::string_view key) = 0;
    virtual void AddLocalCoins(int amount) = 0;
    virtual void AddLocalGems(int amount) = 0;
    virtual bool ShowPlayerGroundedIndicator() const = 0;   // these are for developers: marks that show whether the player or his pet stands on the ground
    virtual bool ShowPetGroundedIndicator() const = 0;

protected:
    virtual ~IRun() = default;
    static inline Ref<IRun> _current;
};
