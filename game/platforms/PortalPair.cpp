#include "game/platforms/PortalPair.h"
#include "engine/base/time.h"
#include "game/core/IRun.h"
#include "game/core/Note.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/level/LevelSegment.h"
#include "game/platforms/PortalBeam.h"

COMPONENT(PortalPair)
void PortalPair::Describe(Fields& f) {
    FIELDS(portalId, role, postInvincible, reenterCooldown, onlyTeleportForward, sound, effect);
    SHOW(registered);
}

void PortalPair::Awake() { if (auto collider = GetComponent<Collider>()) collider->isTrigger = true; }

void PortalPair::Register() {
    if (registered) return;
    registered = registry.Add(this, portalId, gameObject->GetComponentInParent<LevelSegment>());
    lastEnterTime = -999;
    ShowWay();
    if (auto* other = GetOther()) other->ShowWay();
}

void PortalPair::Unregister() {
    if (!std::exchange(registered, false)) return;
    PortalPair* other = GetOther();
    registry.Remove(this);
    if (other) other->ShowWay();
}

void PortalPair::ShowWay() const {
    auto beam = GetComponentInChildren<PortalBeam>(true);
    if (!beam) return;
    if (CanEnterThisPortal()) beam->LeadTo(GetOther()->gameObject->Position()); else beam->Hide();
}

bool PortalPair::CanEnterThisPortal() const {
    const PortalPair* other = GetOther();
    if (!other || role == PortalRole::ExitOnly) return false;
    return role != PortalRole::Auto || gameObject->Position().x <= other->gameObject->Position().x;
}

void PortalPair::OnTriggerEnter(Collider& touching) {
    if (!TouchingTraveller(touching) || Time::time - lastEnterTime < reenterCooldown) return;
    if (!CanEnterThisPortal()) return Note("", "[PortalPair] Cannot enter portal {0} - role is {1}", portalId, EnumName(role));
    PortalPair* other = GetOther();
    Vec3 here = gameObject->Position(), destination = other->gameObject->Position();
    if (onlyTeleportForward && destination.x <= here.x)
        return Note("", "[PortalPair] Skipping teleport - destination ({0:F1}) is not ahead of current ({1:F1})", destination.x, here.x);
    other->lastEnterTime = Time::time;                    // arriving there doesn't send the player back
    IRun* run = IRun::Current();
    if (!run) return;
    PlaySfx(sound.get());
    PlayEffect(effect.get(), gameObject);
    PlayEffect(effect.get(), other->gameObject);
    run->TeleportPlayer(destination, true, postInvincible, true);
}
