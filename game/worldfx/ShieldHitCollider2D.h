// Reports to a shield what touches its collider, and how hard.
#pragma once
#include "engine/scene/object.h"

class ShieldHitFX;
class SoundEventSO;

class ShieldHitCollider2D final : public Component {
public:
    Ref<ShieldHitFX> shieldFx;                            // none: the one beside it
    bool strengthFromVelocity = true;
    float velocityMin = 2, velocityMax = 20;              // units per second: for a strength of 0, and of 1
    float fixedStrength = 0.8f;                           // when it doesn't come from the speed
    LayerMask layers{AllLayers};                          // that can hit it
    float minHitInterval = 0.03f;                         // seconds
    Ref<Template> hitEffect;                              // where it is hit
    Ref<SoundEventSO> hitSound;

    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void OnCollisionEnter(const Collision& collision) override;
    void Describe(Fields& f);
private:
    void RegisterHit(Vec2 point, const GameObject& other, Vec2 relativeVelocity);
    double _lastHitTime = -1;                             // in game time
};
