// Throws the player up from where he wants it, and whoever is rising already gets something on top.
#pragma once
#include "game/core/IGroundListener.h"
#include "game/placeables/PlaceableBase.h"

class Animator;
class ParticleSystem;

class PlaceableTrampoline final : public PlaceableBase, public IGroundListener {
public:
    float bounceForce = 18;                               // units per second
    bool preserveHorizontalVelocity = true;               // what has thrown him along the road goes on
    float verticalVelocityRetain = 0.1f;                  // share of his own speed
    Ref<Animator> animator;                               // none: the one on this object. Its trigger "Bounce"
    Ref<ParticleSystem> bounceParticles;
    Ref<SoundEventSO> bounceSound;

    void OnPlayerLanded(IPlayerController& player) override;
    void OnTriggerEnter(Collider& other) override;
    void Awake() override;
    void OnSpawn() override;
    void Describe(Fields& f);
};
