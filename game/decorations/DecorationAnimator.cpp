#include "game/decorations/DecorationAnimator.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"

void DecorationAnimator::Start() { if (!animator) animator = GetComponent<Animator>(); }

void DecorationAnimator::ResetState() { if (animator) animator->Rebind(); }

void DecorationAnimator::OnPlayerHit(GameObject* player) {
    if (!ControllerOf(player)) return;
    if (playAnimationOnHit && animator && !animationClip.empty()) animator->Play(animationClip);
    PlaySfx(hitSound.get());
    if (!playParticlesOnHit || !particlesPrefab) return;
    PlayEffect(particlesPrefab.get(), gameObject->Position());
    Logger::LogInfo("Leaf Spawned!");
}

COMPONENT(DecorationAnimator)
void DecorationAnimator::Describe(Fields& f) { FIELDS(animator, playAnimationOnHit, animationClip, playParticlesOnHit, particlesPrefab, hitSound); }
