#include "game/enemies/EnemyBase.h"
#include "game/camera/CameraManager.h"
#include "game/core/IRun.h"
#include "game/core/PoolExtensions.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/pickups/ItemBurstSpawner.h"

void EnemyBase::Awake() {
    if (auto collider = GetComponent<Collider>()) collider->isTrigger = true;
    visualView = GetComponentInChildren<IEnemyVisualView>(true);
    Revive();
}

void EnemyBase::Revive() {
    isDead = false;
    currentHealth = maxHealth;
}

bool EnemyBase::TakeDamage(int damage, KillSource source) {
    if (isDead || invulnerable) return false;
    if (maxHealth > 0) {
        currentHealth = std::max(0, currentHealth - damage);
        OnDamaged(currentHealth, maxHealth);
        OnDamageTaken(damage, source);
        if (currentHealth > 0) return false;
    }
    Kill(source);
    return true;
}

void EnemyBase::OnDamageTaken(int, KillSource) { if (visualView) visualView->PlayHit(); }

void EnemyBase::Kill(KillSource source) {
    if (isDead) return;
    isDead = true;
    if (visualView) visualView->PlayDeath();
    PlayDeathEffects();
    DropLoot();
    OnKilled();
    OnAnyEnemyKilled();
    if (IRun* run = IRun::Current()) run->Events.RaiseEnemyKilled();
    OnDeath(source);
    DespawnPooled(gameObject);
}

void EnemyBase::PlayDeathEffects() {
    Vec3 place = gameObject->Position();
    PlayEffect(deathParticlesPrefab.get(), place);
    if (deathVfxPrefab) {
        GameObject* effect = Instantiate(deathVfxPrefab.get(), place, {}, gameObject->Parent());   // it stays on the road
        if (deathVfxDuration > 0) Destroy(effect, deathVfxDuration);
    }
    PlaySfx(deathSfx.get());
    if (shakeOnDeath && deathShakeConfig && CameraManager::Instance) CameraManager::Instance->Shake(deathShakeConfig.get());
}

void EnemyBase::DropLoot() {
    ItemBurstSpawner::SpawnLoot(lootConfig.get(), gameObject->Position(), lootCountMultiplier, lootUpgradeKey);
}

void EnemyBase::OnTriggerEnter(Collider& other) {
    if (!Enabled() || isDead) return;
    IPlayerController* player = TouchingController(other);
    if (!player) return;
    if (destroyableByDash && (player->IsDashing() || player->IsDownDashing())) Kill(KillSource::PlayerDash);
    else OnPlayerCollision(*player);
}

void EnemyBase::OnTriggerStay(Collider& other) {
    IPlayerController* player = destroyableByDash ? TouchingController(other) : nullptr;
    if (player && player->IsDashing()) OnTriggerEnter(other);
}

void EnemyBase::OnPlayerCollision(IPlayerController& player) { if (damageToPlayer > 0) player.OnHit("enemy"); }

void EnemyBase::Describe(Fields& f) {
    FIELDS(maxHealth, invulnerable, lootConfig, lootCountMultiplier, lootUpgradeKey, deathSfx, deathParticlesPrefab, deathVfxPrefab,
           deathVfxDuration, deathShakeConfig, shakeOnDeath, damageToPlayer, destroyableByDash, destroyableByShockwave);
    SHOW(currentHealth, isDead);
}
