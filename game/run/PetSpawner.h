// The pet's object in a level: spawned beside the player, and wherever he is put. Who has an egg with him has no pet yet,
// unless the rules bring some.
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
    void FollowPlayer();                                  // he was put elsewhere
    void SetPresent(bool present);                        // as the player
    void SaveCharge() const;                              // for the next level
    void Remove(bool saveCharge);
private:
    static PetData* Guest(const EggDefinitionSO* egg);

    GameplayManager& _run;
    Ref<PetController> _pet;
    Ref<PetFollower> _follower;
};
