#include "game/pickups/MagnetMovement.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "game/player/PlayerPowerUpHandler.h"

constexpr static float ArrivalDistance = 0.3f;

void MagnetMovement::Activate(GameObject* target, float speed) {
    SetEnabled(true);
    _target = target;
    _speed = speed;
    _active = true;
    _lockedIn = completeOnceStarted;
}

void MagnetMovement::Deactivate() {
    _active = _lockedIn = false;
    _target = nullptr;
}

void MagnetMovement::ResetState() {
    Deactivate();
    SetEnabled(true);
}

void MagnetMovement::Update() {
    if (!_active || !_target) return;
    Vec3 place = gameObject->Position(), way = _target->Position() - place;
    float distance = Length(way), step = _speed * Time::deltaTime;
    gameObject->SetPosition(distance <= step ? place + way : place + way * (step / distance));
    if (distance - step < ArrivalDistance) _active = _lockedIn = false;
}

void MagnetMovement::OnEnable() { PlayerPowerUpHandler::OnGlobalMagnetDisabled.Add(this, &MagnetMovement::OnMagnetDisabled); }

void MagnetMovement::OnDisable() {
    PlayerPowerUpHandler::OnGlobalMagnetDisabled.Remove(this, &MagnetMovement::OnMagnetDisabled);
    Deactivate();
}

void MagnetMovement::OnMagnetDisabled() { if (!(completeOnceStarted && _lockedIn)) Deactivate(); }

void MagnetMovement::Describe(Fields& f) { FIELDS(completeOnceStarted); SHOW(_active); }
COMPONENT(MagnetMovement)
