// A shot. It scrolls with the road, hurts the player and bursts on the ground; it doesn't affect enemies. With a homing pattern it
// follows the player for a while.
#pragma once
#include "engine/scene/assets.h"
#include "engine/scene/component.h"

class SoundEventSO;
struct ShootingValues;

class Projectile : public Component {
public:
    void Launch(Vec2 velocity);                           // in units per second, added to the motion of the road. Ends a pursuit of the player
    void Launch(Vec2 direction, float speed) { Launch(Normalized(direction) * speed); }
    void Launch(Vec2 direction, const ShootingValues& shooting);
    Vec2 Velocity() const { return _velocity; }
    float TimeLeft() const { return lifetime > 0 ? lifetime - _flightTime : Infinity; }   // seconds until it ends by itself

    int damage = 1;                                       // any value above 0 counts as one hit; 0: harmless
    bool destroyOnPlayerHit = true, destroyOnTerrainHit = true;
    float lifetime = 5;                                   // seconds; 0: no limit
    bool destroyOffscreen = true;
    float offscreenPadding = 1;                           // how far outside the view a shot ends, in tenths of the view
    Ref<SoundEventSO> hitSfx;
    Ref<Template> hitVfxPrefab;
    float hitVfxDuration = 1;                             // seconds; 0: it stays
    bool rotateToVelocity = true;

    void OnEnable() override;
    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
protected:
    virtual void OnHitPlayer(GameObject* player);
    virtual void OnHitTerrain(GameObject* terrain);
    virtual void PlayHitEffects();
    void End();
private:
    void Fly(Vec2 velocity);
    void TurnAfterPlayer();
    bool IsOffscreen() const;
    Vec2 _velocity;
    float _flightTime = 0, _homingStrength = 0, _homingDuration = 0;
    bool _isDestroyed = false;
};
