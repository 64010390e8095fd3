#include "game/profile/PetProgressManager.h"
#include "engine/base/text.h"
#include "game/core/Logger.h"
#include "game/core/Saturate.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerData.h"
#include <algorithm>

template <class Entry> static Entry* Find(std::vector<Entry>& list, std::string Entry::*id, std::string_view wanted) {
    if (Trim(wanted).empty()) return nullptr;
    auto found = std::ranges::find_if(list, [&](auto& entry) { return EqualsIgnoreCase(entry.*id, wanted); });
    return found == list.end() ? nullptr : &*found;
}

// ---- pets ----

PetProgressEntry* PetProgressManager::Get(std::string_view petId) const { return Find(_data.petProgress, &PetProgressEntry::petId, petId); }

PetProgressEntry* PetProgressManager::GetOrCreate(std::string_view petId) {
    if (auto* known = Get(petId)) return known;
    return Trim(petId).empty() ? nullptr : &_data.petProgress.emplace_back(PetProgressEntry{.petId = std::string(petId)});
}

int PetProgressManager::GetStage(std::string_view petId) const { auto* pet = Get(petId); return pet ? pet->stage : 0; }
int PetProgressManager::GetXP(std::string_view petId) const { auto* pet = Get(petId); return pet ? pet->xp : 0; }

float PetProgressManager::GetSpecialMultiplier(std::string_view petId, const PetEvolutionConfigSO* evolution) const {
    const EvolutionStage* stage = evolution ? evolution->GetStage(GetStage(petId)) : nullptr;
    return stage ? stage->specialMultiplier : 1;
}

void PetProgressManager::AddXP(std::string_view petId, int amount, const PetEvolutionConfigSO* evolution) {
    if (amount <= 0 || !evolution) return;
    if (auto* pet = GetOrCreate(petId)) pet->xp = SaturatingAdd(pet->xp, amount);
}

bool PetProgressManager::TryEvolve(std::string_view petId, const PetEvolutionConfigSO* evolution, int requiredDistance) {
    PetProgressEntry* pet = evolution ? GetOrCreate(petId) : nullptr;
    if (!pet || !evolution->CanEvolve(pet->stage, pet->xp, requiredDistance)) return false;
    pet->stage++;
    OnPetEvolved(std::string(petId), pet->stage);
    return true;
}

// ---- eggs ----

OwnedEggEntry* PetProgressManager::GetEgg(std::string_view eggId) const { return Find(_data.ownedEggs, &OwnedEggEntry::eggId, eggId); }

bool PetProgressManager::AddEgg(std::string_view eggId) {
    if (Trim(eggId).empty() || GetEgg(eggId)) return false;
    _data.ownedEggs.push_back({std::string(eggId)});
    return true;
}

void PetProgressManager::AddIncubationProgress(float distance, std::string_view selectedEggId, const EggLookup& find, const std::function<void(const std::string&)>& onReady) {
    OwnedEggEntry* egg = distance > 0 && find ? GetEgg(selectedEggId) : nullptr;
    const EggDefinitionSO* definition = egg ? find(egg->eggId) : nullptr;
    if (!definition) return;
    egg->progress = std::min(egg->progress + distance, definition->Tier().hatchDistance);
    if (egg->progress == definition->Tier().hatchDistance && onReady) onReady(egg->eggId);
}

bool PetProgressManager::IsReadyToHatch(std::string_view eggId, const EggLookup& find) const {
    const OwnedEggEntry* egg = find ? GetEgg(eggId) : nullptr;
    const EggDefinitionSO* definition = egg ? find(eggId) : nullptr;
    return definition && egg->progress >= definition->Tier().hatchDistance;
}

bool PetProgressManager::Hatch(std::string_view eggId, const EggLookup& find, const std::function<void(const std::string&)>& unlockPet) {
    if (!unlockPet || !IsReadyToHatch(eggId, find)) return false;
    const OwnedEggEntry* egg = GetEgg(eggId);
    const std::string id = egg->eggId;
    const PetData* pet = find(id)->targetPet.get();
    if (!pet || pet->petName.empty()) {
        Logger::LogError("[PetProgressManager] There is no pet in the egg '" + id + "'.", Tags::Player);
        return false;
    }
    _data.ownedEggs.erase(_data.ownedEggs.begin() + (egg - _data.ownedEggs.data()));
    const std::string petId = pet->petName;
    unlockPet(petId);
    GetOrCreate(petId);
    OnPetHatched(id, petId);
    return true;
}
