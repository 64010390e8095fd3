#include "game/hazards/Destroyable.h"
#include "engine/scene/object.h"
#include "game/camera/CameraShake.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/pickups/DeathLootDropper.h"

static constexpr float ShakeFrequency = 20;

void Destroyable::Awake() {
    _lootDropper = GetComponent<DeathLootDropper>();
    currentHealth = maxHealth;
}

void Destroyable::Revive() {
    _isDestroyed = false;
    currentHealth = maxHealth;
    if (_lootDropper) _lootDropper->ResetDropState();
}

void Destroyable::ResetHealth() {
    Revive();
    OnHealthChanged(maxHealth, maxHealth);
}

void Destroyable::SetMaxHealth(int value, bool resetCurrent) {
    maxHealth = std::max(1, value);
    if (resetCurrent) currentHealth = maxHealth;
    OnHealthChanged(currentHealth, maxHealth);
}

void Destroyable::OnTriggerEnter(Collider& other) { if (TouchingPlayer(other)) TakeDamage(touchDamage); }

void Destroyable::TakeDamage(int damage) {
    if (damage <= 0 || _isDestroyed) return;
    currentHealth = std::max(0, currentHealth - damage);
    OnDamageTaken(damage);
    OnHealthChanged(currentHealth, maxHealth);
    if (currentHealth <= 0) Destroy();
}

void Destroyable::Destroy() {
    if (_isDestroyed) return;
    _isDestroyed = true;
    PlaySfx(destroySound.get());
    PlayEffect(destroyVfxPrefab.get(), gameObject->Position(), vfxDuration);
    if (shakeCamera) ShakeCamera(ShakeChannel::General, shakeIntensity, shakeDuration, ShakeFrequency);
    if (_lootDropper) _lootDropper->DropLoot();
    OnDestroyed();
    if (destroyGameObject) DespawnPooled(gameObject, destroyDelay);
    else gameObject->SetActive(false);
}

void Destroyable::Describe(Fields& f) {
    FIELDS(maxHealth, touchDamage, destroyVfxPrefab, vfxDuration, destroySound, destroyGameObject, destroyDelay, shakeCamera, shakeIntensity, shakeDuration);
    SHOW(currentHealth, _isDestroyed);
}
COMPONENT(Destroyable)
