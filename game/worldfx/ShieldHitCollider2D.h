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
    float fixedStrength = 0.8f;                           // used when the strength doesn't come from the speed
    LayerMask layers{AllLayers};                          // the layers of what can hit the shield
    float minHitInterval = 0.03f;                         // seconds
    Ref<Template> hitEffect;                              // it appears where the shield is hit
    Ref<SoundEventSO> hitSound;

    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void OnCollisionEnter(const Collision& collision) override;
    void Describe(Fields& f);
private:
    void RegisterHit(Vec2 point, const GameObject& other, Vec2 relativeVelocity);
    double _lastHitTime = -1;                             // in game time
};
