#include "game/pet/PetSteps.h"
#include "game/core/VfxSpawner.h"
#include "game/pet/PetGroundDetector.h"
#include "game/pet/PetPlayerBinding.h"

COMPONENT(PetSteps)
void PetSteps::Describe(Fields& f) { FIELDS(jumpEffect, landEffect, cheerEffect, feet); }

void PetSteps::Awake() {
    _ground = GetComponent<PetGroundDetector>();
    if (auto player = GetComponent<PetPlayerBinding>()) player->SetCallbacks([this] { PlayEffect(cheerEffect.get(), gameObject); }, nullptr);
}

void PetSteps::LateUpdate() {
    if (!_ground) return;
    Vec3 place = gameObject->Position() - Vec3{0, feet};
    if (_ground->JustLanded()) PlayEffect(landEffect.get(), place);
    if (_ground->JustLeftGround() && _ground->IsMovingUp()) PlayEffect(jumpEffect.get(), place);
}
