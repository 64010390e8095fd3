// Shoots every now and then: at the player, or in a fixed direction; one by one, in a fan or in a ring.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include "game/level/ObjectShooting.h"

class ObjectShooter final : public Component, public IShooter {
public:
    void Initialize(const ObjectShooting& data) override;   // from here on it shoots, until it is disabled
    void SetConfig(ShootingConfigSO* newConfig);
    void SetTarget(GameObject* target);                   // aims at this object instead of the player
    void ForceShoot();                                    // shoots at once
    void ResetTimer();
    bool IsActive() const { return _isActive; }
    ShootingConfigSO* Config() const { return _data.preset.get(); }
    static Vec2 Rotate(Vec2 v, float degrees);            // counterclockwise

    bool ShootingEnabled = true;                          // off: its timer is paused, too
    Event<> OnShoot;
    Event<GameObject*> OnProjectileSpawned;

    Ref<Template> projectilePrefabOverride;
    Ref<GameObject> shootPoint;                           // none: this object itself
    bool useShootPointForwardWhenNotTargeting = false;

    void Awake() override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    void Complain(const std::string& what) const;
    void Shoot();
    bool IsPlayerTooNear() const;
    Vec3 Muzzle() const;
    Vec2 Direction();                                     // returns zero if there is nothing to aim at
    void SpawnProjectile(Vec2 direction);
    ObjectShooting _data;
    float _timer = 0, _nextTime = 0;                      // seconds
    bool _isActive = false, _isDelayed = false;           // _isDelayed: until the initial delay has passed
    Ref<GameObject> _explicitTarget;
    bool _missingTargetLogged = false, _invalidDirectionLogged = false;   // each is logged once, until the problem is gone
};
