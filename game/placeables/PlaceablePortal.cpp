#include "game/placeables/PlaceablePortal.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/core/contact.h"

static constexpr size_t LinkIdLength = 8;

COMPONENT(PlaceablePortal)
void PlaceablePortal::Describe(Fields& f) {
    PlaceableBase::Describe(f);
    FIELDS(mode, pairId, targetPoint, relativeOffset, invincibilityDuration, cooldown, resetVelocity, autoJumpAfterTeleport, autoJumpForce, enterVfx,
           exitVfx, teleportSound);
    SHOW(_registered);
}

void PlaceablePortal::Awake() {
    PlaceableBase::Awake();
    if (auto collider = GetComponent<Collider>()) collider->isTrigger = true;
}

// ---- its twin ----

void PlaceablePortal::Register() {
    if (_registered || mode != PortalMode::Paired || pairId.empty()) return;
    _registered = _registry.Add(this, pairId);
    if (!_registered) Logger::LogWarning("[PlaceablePortal] More than 2 portals with pairId: " + pairId);
}

void PlaceablePortal::Unregister() { if (std::exchange(_registered, false)) _registry.Remove(this); }

void PlaceablePortal::OnSpawn() {
    PlaceableBase::OnSpawn();
    _lastUsedTime = -999;
    Register();
}

void PlaceablePortal::OnDespawn() {
    PlaceableBase::OnDespawn();
    Unregister();
}

void PlaceablePortal::OnDisable() {
    PlaceableBase::OnDisable();
    Unregister();
}

void PlaceablePortal::SetPairId(const std::string& id) {
    if (id == pairId) return;
    Unregister();
    pairId = id;
    if (IsActive()) Register();
}

void PlaceablePortal::LinkWith(PlaceablePortal* other) {
    if (!other || other == this) return;
    std::string id = Random::NewGuid().substr(0, LinkIdLength);
    SetPairId(id);
    other->SetPairId(id);
}

void PlaceablePortal::SetTarget(GameObject* target) {
    targetPoint = target;
    mode = PortalMode::TargetPoint;
}

void PlaceablePortal::SetOffset(Vec2 offset) {
    relativeOffset = offset;
    mode = PortalMode::RelativeOffset;
}

// ---- teleporting ----

bool PlaceablePortal::IsOnCooldown() const { return Time::time - _lastUsedTime < cooldown; }

std::optional<Vec3> PlaceablePortal::FindDestination() const {
    if (mode == PortalMode::Paired) {
        if (PlaceablePortal* twin = GetPairedPortal()) return twin->gameObject->Position();
        Logger::LogWarning("[PlaceablePortal] No paired portal found for pairId: " + pairId);
        return std::nullopt;
    }
    if (mode == PortalMode::TargetPoint) {
        if (targetPoint) return targetPoint->Position();
        Logger::LogWarning("[PlaceablePortal] No targetPoint assigned");
        return std::nullopt;
    }
    return gameObject->Position() + Vec3(relativeOffset);
}

void PlaceablePortal::OnTriggerEnter(Collider& other) {
    if (!TouchingTraveller(other) || IsOnCooldown()) return;
    auto destination = FindDestination();
    if (!destination) return;
    _lastUsedTime = Time::time;
    if (mode == PortalMode::Paired) GetPairedPortal()->_lastUsedTime = Time::time;   // so that arriving there doesn't send the player back
    StartRoutine(Teleport(*destination));
}

Routine PlaceablePortal::Teleport(Vec3 destination) {
    if (enterVfx) enterVfx->Play();
    PlaySfx(teleportSound.get());
    co_await NextFrame();
    IRun* run = IRun::Current();
    if (!run || !run->GetPlayer()) co_return;
    run->TeleportPlayer(destination, true, invincibilityDuration, resetVelocity);
    PlaceablePortal* twin = GetPairedPortal();
    if (auto* effect = twin && twin->exitVfx ? twin->exitVfx.get() : exitVfx.get()) effect->Play();
    if (autoJumpAfterTeleport) run->GetPlayer()->Throw({run->GetPlayer()->PushSpeed(), autoJumpForce});
}
