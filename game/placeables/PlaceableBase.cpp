#include "game/placeables/PlaceableBase.h"
#include "engine/base/time.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/economy/PlaceableItemSO.h"

void PlaceableBase::Describe(Fields& f) {
    FIELDS(itemConfig, lifetimeOverride, expirationWarningObject, warningTime, placeSound, expireSound);
    SHOW(_lifetime, _isExpiring, _wasPlacedByPlayer);
}

const std::string& PlaceableBase::ItemId() const {
    static const std::string none;
    return itemConfig ? itemConfig->itemId : none;
}

// ---- placing ----

void PlaceableBase::Begin(bool placedByPlayer) {
    _wasPlacedByPlayer = placedByPlayer;
    SetLifetime(lifetimeOverride);
    Warn(false);
}

void PlaceableBase::OnSpawn() {
    Begin(false);
    OnPlaced();
}

void PlaceableBase::Initialize(PlaceableItemSO* config, bool placedByPlayer) {
    itemConfig = config;
    Begin(placedByPlayer);
    if (placedByPlayer) PlaySfx(placeSound.get());
    OnPlaced();
}

// ---- lifetime ----

float PlaceableBase::RemainingLifetime() const { return HasLifetime() ? std::max(0.f, _lifetime - float(Time::time - _spawnTime)) : Infinity; }
float PlaceableBase::LifetimeProgress() const { return HasLifetime() ? Clamp01(float(Time::time - _spawnTime) / _lifetime) : 0; }

void PlaceableBase::Update() {
    if (!HasLifetime()) return;
    float remaining = RemainingLifetime();
    if (!_isExpiring && remaining > 0 && remaining <= warningTime) {
        Warn(true);
        OnExpirationWarning();
    }
    if (remaining > 0) return;
    PlaySfx(expireSound.get());
    OnExpired();
    OnExpiredEvent(this);
    ReturnToPool();
}

void PlaceableBase::ExtendLifetime(float additionalTime) {
    if (!HasLifetime()) return;
    _lifetime += additionalTime;
    if (RemainingLifetime() > warningTime) Warn(false);
}

void PlaceableBase::ResetLifetime() {
    _spawnTime = Time::time;
    Warn(false);
}

void PlaceableBase::SetLifetime(float lifetime) {
    _lifetime = std::max(0.f, lifetime);
    _spawnTime = Time::time;
    _isExpiring = false;
}

void PlaceableBase::Warn(bool expiring) {
    _isExpiring = expiring;
    if (expirationWarningObject) expirationWarningObject->SetActive(expiring);
}

// ---- removing ----

void PlaceableBase::Remove() {
    OnRemoved();
    OnRemovedEvent(this);
    ReturnToPool();
}

void PlaceableBase::ReturnToPool() {
    if (!ReturnPooled(_poolPrefab.get(), gameObject)) gameObject->SetActive(false);
}
