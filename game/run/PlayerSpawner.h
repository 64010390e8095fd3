// The player's object in a level: spawned, registered, moved, hidden and shown.
#pragma once
#include "engine/base/event.h"
#include "engine/base/math.h"

class GameplayManager;
class IPlayerController;
class PlayerPhysicsConfigSO;

class PlayerSpawner final : public Thing {
public:
    explicit PlayerSpawner(GameplayManager& run) : _run(run) {}
    void ReadTemplate();                                  // finds out where on the screen the player will be
    void Spawn();
    IPlayerController* Player() const { return _player.get(); }   // nullptr before it is spawned

    void Register(IPlayerController* player);
    void Teleport(Vec3 place, bool giveInvincibility, float invincibilityDuration, bool zeroVelocity);
    void SetPresent(bool present);                        // the player is hidden and still while he is out of the level
    Vec3 PlaceOnGround();                                 // returns where he starts, and comes back after a revive
    float FindGroundY(float x);
private:
    void HandleJumpCoin();

    GameplayManager& _run;
    Ref<IPlayerController> _player;
    Subscriptions _heard;                                 // the player's events
    Ref<PlayerPhysicsConfigSO> _physics;
};
