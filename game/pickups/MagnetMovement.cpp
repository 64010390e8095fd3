#include "game/pickups/MagnetMovement.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "game/level/ScrollService.h"
#include "game/player/PlayerPowerUpHandler.h"

constexpr static float ArrivalDistance = 0.3f;

void MagnetMovement::Activate(GameObject* target, float speed) {
    SetEnabled(true);
    _target = target;
    _speed = speed;
    _active = true;
}

void MagnetMovement::Deactivate() {
    _active = false;
    _target = nullptr;
}

void MagnetMovement::Update() {
    if (!_active || !_target) return;
    const Vec3 from = gameObject->Position(), target = _target->Position();
    const float carried = from.x < target.x ? WorldStep() : 0;   // what the road has carried past the target catches up, however fast the run is
    const Vec3 place = MoveTowards(from, target, _speed * Time::deltaTime + carried);
    gameObject->SetPosition(place);
    if (Length(target - place) < ArrivalDistance) _active = false;
}

void MagnetMovement::Awake() { PlayerPowerUpHandler::OnGlobalMagnetDisabled.Add(this, &MagnetMovement::OnMagnetDisabled); }

void MagnetMovement::OnMagnetDisabled() { if (!completeOnceStarted || !_active) Deactivate(); }

void MagnetMovement::Describe(Fields& f) { FIELDS(completeOnceStarted); SHOW(_active); }
COMPONENT(MagnetMovement)
