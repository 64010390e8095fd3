// The base of every enemy: its health, what can kill it, and its loot. Other components on the same object move and draw it.
// A touch hurts the player, unless he dashes or drops into it.
#pragma once
#include "engine/base/event.h"
#include "game/core/LevelItemBase.h"
#include "game/enemies/IEnemyVisualView.h"
#include "game/player/IShockwaveDamageable.h"

class CameraShakeConfigSO;
class IPlayerController;
class ItemBurstConfigSO;
class SoundEventSO;
class Template;

ENUM(KillSource, Generic, PlayerDash, Shockwave, Firewall, Pet, Projectile, Environment)

class EnemyBase : public LevelItemBase, public IShockwaveDamageable {
public:
    virtual bool TakeDamage(int damage, KillSource source);   // returns true if this killed the enemy
    virtual void Kill(KillSource source);                 // kills it whatever its health, also when it is invulnerable
    void OnShockwaveHit() override { if (destroyableByShockwave) Kill(KillSource::Shockwave); }
    virtual void OnHitByFirewall() { Kill(KillSource::Firewall); }
    virtual void OnHitByPet() { Kill(KillSource::Pet); }

    int CurrentHealth() const { return currentHealth; }
    int MaxHealth() const { return maxHealth; }
    bool IsDead() const { return isDead; }
    bool IsInvulnerable() const { return invulnerable; }

    Event<int, int> OnDamaged;                            // current and maximum health
    Event<> OnKilled;
    static inline Event<> OnAnyEnemyKilled;               // the run's event bus raises this too

    int maxHealth = 0;                                    // 0: any damage kills
    bool invulnerable = false;                            // ignores damage, but not Kill
    Ref<ItemBurstConfigSO> lootConfig;
    float lootCountMultiplier = 1;
    std::string lootUpgradeKey = "enemy_loot";            // the upgrade that increases the loot
    Ref<SoundEventSO> deathSfx;
    Ref<Template> deathParticlesPrefab;                   // returns to its pool by itself
    Ref<Template> deathVfxPrefab;
    float deathVfxDuration = 1;                           // seconds; 0: it stays
    Ref<CameraShakeConfigSO> deathShakeConfig;
    bool shakeOnDeath = true;
    int damageToPlayer = 1;                               // any value above 0 counts as one hit; 0: harmless
    bool destroyableByDash = true, destroyableByShockwave = true;

    void Awake() override;
    void OnSpawn() override { Revive(); }
    void ResetState() override { Revive(); }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;         // for a dash that begins inside it
    void Describe(Fields& f);

protected:
    virtual void OnDamageTaken(int damage, KillSource source);
    virtual void OnDeath(KillSource) {}
    virtual void PlayDeathEffects();
    virtual void DropLoot();
    virtual void OnPlayerCollision(IPlayerController& player);
private:
    void Revive();
    int currentHealth = 0;
    bool isDead = false;
    Ref<IEnemyVisualView> visualView;
};
