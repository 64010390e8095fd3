#include "game/worldfx/ShieldHitCollider2D.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/worldfx/ShieldHitFX.h"

void ShieldHitCollider2D::Awake() {
    if (!shieldFx) shieldFx = GetComponent<ShieldHitFX>();
}

void ShieldHitCollider2D::OnTriggerEnter(Collider& other) {
    Bounds area = other.WorldBounds();
    Vec2 here = gameObject->Position().xy(), point{Clamp(here.x, area.min.x, area.max.x), Clamp(here.y, area.min.y, area.max.y)};
    auto own = GetComponentInParent<Body>();
    Body* theirs = other.AttachedBody();
    RegisterHit(point, *other.gameObject, theirs ? theirs->velocity - (own ? own->velocity : Vec2()) : Vec2());
}

void ShieldHitCollider2D::OnCollisionEnter(const Collision& c) { RegisterHit(c.point, *c.gameObject, c.relativeVelocity); }

void ShieldHitCollider2D::RegisterHit(Vec2 point, const GameObject& other, Vec2 relativeVelocity) {
    if (!shieldFx || !layers.Has(other.layer) || Time::time - _lastHitTime < minHitInterval) return;
    _lastHitTime = Time::time;
    float low = std::max(velocityMin, 0.01f), high = std::max(velocityMax, velocityMin + 0.01f);
    shieldFx->RegisterHit(point, strengthFromVelocity ? InverseLerp(low, high, Length(relativeVelocity)) : fixedStrength);
    PlayEffect(hitEffect.get(), point);
    PlaySfx(hitSound.get());
}

COMPONENT(ShieldHitCollider2D)
void ShieldHitCollider2D::Describe(Fields& f) {
    FIELDS(shieldFx, strengthFromVelocity, velocityMin, velocityMax, fixedStrength, layers, minHitInterval, hitEffect, hitSound);
}
