#include "game/platforms/SurfacePlatforms.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"

static constexpr const char* SlowZoneSpeedKey = "SlowZone";   // names the factor on the world's speed

// ---- slippery ----

void SlipperyPlatform::Awake() {
    auto collider = GetComponent<Collider>();
    if (!collider) return;
    collider->isTrigger = false;
    if (!dynamic_cast<BoxCollider*>(&*collider) && !dynamic_cast<PolygonCollider*>(&*collider)) return;
    _surface = collider;
    _originalMaterial = collider->sharedMaterial;
}

void SlipperyPlatform::OnPlayerLanded(IPlayerController& player) {
    if (modifyGravityWhileOn && gravityMultiplier > 0) player.SetGravityFactor(gravityMultiplier);
}

void SlipperyPlatform::OnCollisionEnter(const Collision& collision) {
    if (_surface && slipperyMaterial && TouchingPlayer(collision.collider)) _surface->sharedMaterial = slipperyMaterial;
}
void SlipperyPlatform::OnCollisionExit(const Collision& collision) {
    if (_surface && TouchingPlayer(collision.collider)) _surface->sharedMaterial = _originalMaterial;
}

// ---- slow ----

// The zones that slow the world now. The last one that the player entered counts.
static std::vector<Ref<SlowZonePlatform>> slowing;

static void SlowWorld() {
    IRun* run = IRun::Current();
    if (!run) return;
    if (slowing.empty()) run->RemoveSpeedMultiplier(SlowZoneSpeedKey);
    else run->SetSpeedMultiplier(SlowZoneSpeedKey, slowing.back()->speedMultiplier);
}

void SlowZonePlatform::Awake() { if (auto zone = GetComponent<Collider>()) zone->isTrigger = true; }

void SlowZonePlatform::OnTriggerEnter(Collider& other) {
    if (_active || !IRun::Current() || !TouchingPlayer(other)) return;
    _active = true;
    _restoreTimer = 0;
    slowing.push_back(this);
    SlowWorld();
}

void SlowZonePlatform::OnTriggerExit(Collider& other) {
    if (!_active || !TouchingPlayer(other)) return;
    _restoreTimer = restoreDelay;
    if (_restoreTimer <= 0) Restore();
}

void SlowZonePlatform::Update() {
    if (_restoreTimer > 0 && (_restoreTimer -= Time::deltaTime) <= 0) Restore();
}

void SlowZonePlatform::Restore() {
    if (!std::exchange(_active, false)) return;
    std::erase_if(slowing, [this](auto& zone) { return !zone || zone == this; });
    SlowWorld();
}

// ---- fast ----

void SpeedBoostPad::Awake() { if (auto pad = GetComponent<Collider>()) pad->isTrigger = true; }

void SpeedBoostPad::OnTriggerEnter(Collider& other) {
    auto* player = TouchingController(other);
    if (!player) return;
    player->Throw({boostForce, zeroVertical ? 0 : player->VelocityY()});
    if (invincibility > 0) player->SetInvincible(invincibility);
    PlaySfx(boostSound.get());
    PlayEffect(boostVfx.get(), player->SceneObject());
}

COMPONENT(SlipperyPlatform)
COMPONENT(SlowZonePlatform)
COMPONENT(SpeedBoostPad)
void SlipperyPlatform::Describe(Fields& f) {
    PlatformBase::Describe(f);
    FIELDS(slipperyMaterial, gravityMultiplier, modifyGravityWhileOn);
}
void SlowZonePlatform::Describe(Fields& f) { FIELDS(speedMultiplier, restoreDelay); SHOW(_active); }
void SpeedBoostPad::Describe(Fields& f) { FIELDS(boostForce, zeroVertical, invincibility, boostSound, boostVfx); }
