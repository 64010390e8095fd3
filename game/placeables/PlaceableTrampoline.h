// A trampoline that the player puts down. A player who is already rising is thrown higher.
#pragma once
#include "game/core/IGroundListener.h"
#include "game/placeables/PlaceableBase.h"

class Animator;
class ParticleSystem;

class PlaceableTrampoline final : public PlaceableBase, public IGroundListener {
public:
    float bounceForce = 18;                               // units per second
    bool preserveHorizontalVelocity = true;               // a push along the road goes on
    float verticalVelocityRetain = 0.1f;                  // share of the player's upward speed that is added
    Ref<Animator> animator;                               // none: the one on this object. Its trigger "Bounce"
    Ref<ParticleSystem> bounceParticles;
    Ref<SoundEventSO> bounceSound;

    void OnPlayerLanded(IPlayerController& player) override;
    void OnTriggerEnter(Collider& other) override;
    void Awake() override;
    void OnSpawn() override;
    void Describe(Fields& f);
};
