#include "game/placeables/PlaceableTrampoline.h"
#include "engine/draw/particles.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/core/contact.h"
#include "game/ui/AnimatorExtensions.h"

COMPONENT(PlaceableTrampoline)
void PlaceableTrampoline::Describe(Fields& f) {
    PlaceableBase::Describe(f);
    FIELDS(bounceForce, preserveHorizontalVelocity, verticalVelocityRetain, animator, bounceParticles, bounceSound);
}

void PlaceableTrampoline::Awake() {
    PlaceableBase::Awake();
    if (!animator) animator = GetComponent<Animator>();
}

void PlaceableTrampoline::OnSpawn() {
    PlaceableBase::OnSpawn();
    AnimatorExtensions::ResetTriggerSafe(animator.get(), "Bounce");
}

void PlaceableTrampoline::OnTriggerEnter(Collider& other) { if (auto* player = TouchingController(other)) OnPlayerLanded(*player); }

void PlaceableTrampoline::OnPlayerLanded(IPlayerController& player) {
    float up = std::max(bounceForce, bounceForce + verticalVelocityRetain * player.VelocityY());
    player.Throw({preserveHorizontalVelocity ? player.PushSpeed() : 0, up});
    AnimatorExtensions::SetTriggerSafe(animator.get(), "Bounce");
    if (bounceParticles) bounceParticles->Play();
    PlaySfx(bounceSound.get());
}
