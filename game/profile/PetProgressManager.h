// The progress of pets and eggs: the profile's lists petProgress and ownedEggs, which only this class changes. Ids are
// case-insensitive. It doesn't save: its callers do.
#pragma once
#include "engine/base/event.h"
#include <functional>
#include <string>
#include <string_view>

class EggDefinitionSO;
class PetEvolutionConfigSO;
struct OwnedEggEntry;
struct PetProgressEntry;
struct PlayerData;

class PetProgressManager {
public:
    using EggLookup = std::function<const EggDefinitionSO*(std::string_view eggId)>;

    explicit PetProgressManager(PlayerData& data) : _data(data) {}
    Event<const std::string&, int> OnPetEvolved;          // passes the pet and its new stage
    Event<const std::string&, const std::string&> OnPetHatched;   // passes the egg and the pet

    // ---- pets ----
    PetProgressEntry* Get(std::string_view petId) const;  // nullptr when there is none
    PetProgressEntry* GetOrCreate(std::string_view petId);   // nullptr for a blank id
    int GetStage(std::string_view petId) const;
    int GetXP(std::string_view petId) const;
    float GetSpecialMultiplier(std::string_view petId, const PetEvolutionConfigSO* evolution) const;
    void AddXP(std::string_view petId, int amount, const PetEvolutionConfigSO* evolution);
    bool TryEvolve(std::string_view petId, const PetEvolutionConfigSO* evolution, int requiredDistance);   // the pet keeps its experience

    // ---- eggs ----
    OwnedEggEntry* GetEgg(std::string_view eggId) const;  // nullptr when the player doesn't have it
    bool AddEgg(std::string_view eggId);                  // returns false if the player has the egg already
    // An egg that is ready calls `onReady` after every run until it is hatched.
    void AddIncubationProgress(float distance, std::string_view selectedEggId, const EggLookup& find, const std::function<void(const std::string& eggId)>& onReady = {});
    bool IsReadyToHatch(std::string_view eggId, const EggLookup& find) const;
    bool Hatch(std::string_view eggId, const EggLookup& find, const std::function<void(const std::string& petId)>& unlockPet);   // false, and nothing changes, when it can't
private:
    PlayerData& _data;
};
