// A crate that a dash breaks. Without a dash the player runs through it unharmed, and it rattles.
#pragma once
#include "game/hazards/ObstacleBase.h"
#include "game/player/IShockwaveDamageable.h"

class ItemBurstConfigSO;
class SoundEventSO;
class Template;

class CrateObstacle : public ObstacleBase, public IShockwaveDamageable {
public:
    Ref<GameObject> face;                                 // the part that rattles
    Ref<SoundEventSO> dashDestroySfx, rattleSfx;
    Ref<Template> destroyParticlesPrefab, rattleParticlesPrefab;
    bool shakeOnDestroy = true;
    float destroyShakeIntensity = 0.4f, destroyShakeDuration = 0.15f, destroyShakeFrequency = 22;

    virtual void DashDestroy();                           // destroys the object instead of returning it to its pool
    void OnShockwaveHit() override { DashDestroy(); }
    void OnHitByFirewall() { DashDestroy(); }
    void Describe(Fields& f);
protected:
    void OnPlayerHit(GameObject* player) override;
    virtual void OnDashedInto(IPlayerController&) {}
private:
    Routine Rattle(float hopHeight);
    RoutineHandle _rattling;
};

// Full of loot.
class CrateBonusObstacle final : public CrateObstacle {
public:
    Ref<ItemBurstConfigSO> lootConfig;                    // none: it is empty
    float lootCountMultiplier = 1;

    void DashDestroy() override;
    void OnTriggerStay(Collider& other) override;         // for a dash that begins inside it
    void Describe(Fields& f);
};

// Hurts the one who dashes into it.
class CrateTrapObstacle final : public CrateObstacle {
protected:
    void OnDashedInto(IPlayerController& player) override;
};
