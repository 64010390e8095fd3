#include "game/run/PetSpawner.h"
#include "engine/draw/renderer.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/Logger.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pet/PetController.h"
#include "game/pet/PetFollower.h"
#include "game/pet/PetView.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"

void PetSpawner::Spawn() {
    auto* player = PlayerManager::Instance.get();
    const Template* source = _run.Tuning().petPrefab.get();
    if (!source || !_run.GetPlayer()) return;
    if (!player) return _run.ErrorHandler.ReportCriticalError("GameplayManager: PlayerManager is null during pet spawn!", "Błąd danych gracza podczas spawnu peta.");
    const EggDefinitionSO* egg = player->FindEggDefinition(player->SelectedEggId());
    PetData* data = player->HasActiveEgg() ? nullptr : player->GetSelectedPetData();
    if (!data && GameplayModifierManager::Active(GameplayModifierType::PetArmy)) data = Guest(egg);
    if (!data && player->HasActiveEgg()) return Logger::LogInfo("[GameplayManager] Pet spawn skipped — active egg incubation.", Tags::Player);
    if (!data) return;

    GameObject* object = Instantiate(source, _run.GetPlayer()->SceneObject()->Position());
    _pet = object->GetOrAddComponent<PetController>();
    _follower = object->GetComponent<PetFollower>();
    if (_follower) {
        _follower->ApplyConfig(_run.Tuning().petConfig.get());
        _follower->SetTarget(_run.GetPlayer()->SceneObject());
    }
    if (const float charge = RunSessionManager::Ensure().SessionPetCharge; charge > 0) _pet->SetChargeNormalized(charge);

    PetView* view = _pet->View();
    if (!view) return Logger::LogWarning("SpawnPet: Nie znaleziono komponentu PetView na instancji peta.");
    view->Init(data, _follower.get(), _run.Tuning().petConfig.get());
    view->SetSkin(player->WornBy(data));
}

// The PetArmy modifier also gives a pet to players without one selected: one they own, else any but the one in their egg.
PetData* PetSpawner::Guest(const EggDefinitionSO* egg) {
    auto& player = *PlayerManager::Instance;
    if (const auto own = player.OwnedPets(); !own.empty()) return own.front();
    for (PetData* pet : GameManager::Content().Pets()) if (!egg || egg->targetPet != pet) return pet;
    return nullptr;
}

void PetSpawner::FollowPlayer() { if (_pet) _pet->SnapToPlayer(); }

void PetSpawner::SetPresent(bool present) { if (_pet) _pet->SetPresent(present); }

void PetSpawner::SaveCharge() const {
    if (_pet) RunSessionManager::Ensure().SetPetCharge(_pet->GetChargeNormalized());
}

void PetSpawner::Remove(bool saveCharge) {
    if (saveCharge) SaveCharge();
    if (_pet) Destroy(_pet->gameObject);
}
