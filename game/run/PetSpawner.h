// The pet's object in a level: spawned beside the player, and teleported with him. A player with an egg has no pet yet, unless a
// modifier adds some.
#pragma once
#include "engine/base/ref.h"

class EggDefinitionSO;
class GameObject;
class GameplayManager;
class PetController;
class PetData;
class PetFollower;

class PetSpawner final {
public:
    explicit PetSpawner(GameplayManager& run) : _run(run) {}
    void Spawn();
    PetController* Pet() const { return _pet.get(); }     // nullptr when there is none
    void FollowPlayer();                                  // has to be called after the player was teleported
    void SetPresent(bool present);                        // shows or hides the pet together with the player
    void SaveCharge() const;                              // keeps the charge for the next level
    void Remove(bool saveCharge);
private:
    static PetData* Guest(const EggDefinitionSO* egg);

    GameplayManager& _run;
    Ref<PetController> _pet;
    Ref<PetFollower> _follower;
};
