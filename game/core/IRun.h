// The run as the rooms below it see it: how it stands, who plays, what happens, and the little they may ask of it. The run
// manager is the one run there is, and writes all of this alone but for what the edit mode says.
//
//     auto* run = IRun::Current();
//     if (!run || !run->ShouldSimulateWorld()) return;
//
// How the world moves is told by game/level/ScrollService.h.
#pragma once
#include "game/core/GameplayErrorHandler.h"
#include "game/core/GameplayEventBus.h"
#include "game/core/GameplayState.h"
#include <optional>

// The factor that a dash puts on the scrolling: the road rushes past, and the collapse is left behind.
constexpr const char* DashSpeedKey = "DashCameraFollow";
constexpr const char* PushSpeedKey = "Pushed";            // and that of a throw along it

class IPlayerController;
class PowerUpManager;
struct RunResult;

class IRun {
public:
    static IRun* Current() { return _current.get(); }     // nullptr: there is none
    static inline Event<> OnGameplayManagerCreated;       // a new run is ready to be attached to
    static inline Event<const RunResult&> OnResult;       // a level or a run has ended, and this is how

    GameplayState State = GameplayState::None;
    GameMode CurrentGameMode = GameMode::LevelRun;
    int Score = 0, Lives = 0;                             // of this level
    float RunTime = 0;                                    // seconds of play in this level
    float PlayerTargetX = 0;                              // where the player stays while the world scrolls past
    float BaseMoveSpeed = 8;                              // of its tuning, as the next one
    bool IsEdited = false;                                // the player puts something into the level: his finger makes no gestures
    std::optional<float> ReviveInvincibility;             // seconds; none without a configuration
    std::optional<int> RandomSeed;                        // none: each level has its own
    GameplayEventBus Events;
    GameplayErrorHandler ErrorHandler;

    bool AllowsPlayerInput() const { return State == GameplayState::Playing || State == GameplayState::EndingApproach; }
    bool IsPreGamePhase() const;                          // hits don't count
    bool ShouldSimulateWorld() const;                     // segments, background and player move
    static bool IsSuspendedState(GameplayState state);    // game time stands still

    // ---- asked of it ----
    virtual IPlayerController* GetPlayer() const = 0;     // nullptr before it is spawned
    virtual float ScoreProgress01() const = 0;            // of the way to the level's target
    virtual void RegisterPlayer(IPlayerController* player) = 0;
    virtual void LoseLife(const std::string& cause) = 0;
    virtual void AddLives(int amount) = 0;
    virtual void StartChase() = 0;                        // the collapse begins anew, with the whole gap
    virtual PowerUpManager& PowerUps() const = 0;
    virtual void TeleportPlayer(Vec3 place, bool giveInvincibility = false, float invincibilityDuration = 0, bool zeroVelocity = false) = 0;
    virtual void SetPlayerPresent(bool present) = 0;      // hidden and still while he is out of the level, with his pet
    virtual void SetSpeedMultiplier(std::string_view key, float factor) = 0;   // of the world
    virtual void RemoveSpeedMultiplier(std::string_view key) = 0;
    virtual void AddLocalCoins(int amount) = 0;
    virtual void AddLocalGems(int amount) = 0;
    virtual bool ShowPlayerGroundedIndicator() const = 0;   // for developers: marks that show who stands on the ground
    virtual bool ShowPetGroundedIndicator() const = 0;

protected:
    virtual ~IRun() = default;
    static inline Ref<IRun> _current;
};
