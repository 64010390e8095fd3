// Gives an object health. When that is used up the object breaks, drops its loot and is gone.
#pragma once
#include "engine/base/event.h"
#include "game/core/LevelItemBase.h"
#include "game/player/IShockwaveDamageable.h"

class Collider;
class DeathLootDropper;
class SoundEventSO;
class Template;

class IDestroyable {
public:
    virtual ~IDestroyable() = default;
    virtual void TakeDamage(int damage) = 0;
    virtual void Destroy() = 0;
    virtual bool IsDestroyed() const = 0;
    Event<> OnDestroyed;
};

class Destroyable final : public LevelItemBase, public IDestroyable, public IShockwaveDamageable {
public:
    void TakeDamage(int damage) override;
    void Destroy() override;                              // regardless of its health; further calls do nothing
    bool IsDestroyed() const override { return _isDestroyed; }
    int CurrentHealth() const { return currentHealth; }
    int MaxHealth() const { return maxHealth; }
    void ResetHealth();
    void SetMaxHealth(int value, bool resetCurrent);
    Event<int> OnDamageTaken;
    Event<int, int> OnHealthChanged;                      // current and maximum health

    void OnShockwaveHit() override { TakeDamage(touchDamage); }
    void Awake() override;
    void OnEnable() override { Revive(); }
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    void Revive();

    int maxHealth = 1, currentHealth = 1;
    int touchDamage = 0;                                  // damage when the player runs, jumps or dashes into it
    Ref<Template> destroyVfxPrefab;
    float vfxDuration = 2;                                // seconds; 0: it stays
    Ref<SoundEventSO> destroySound;
    bool destroyGameObject = true;                        // off: it is only deactivated, and destroyed when its segment is recycled
    float destroyDelay = 0;                               // seconds
    bool shakeCamera = true;
    float shakeIntensity = 0.2f, shakeDuration = 0.2f;
    bool _isDestroyed = false;
    Ref<DeathLootDropper> _lootDropper;
};
