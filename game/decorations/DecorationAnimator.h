// A prop that reacts when the player runs through it, with an animation or particles.
#pragma once
#include "engine/scene/animator.h"
#include "game/hazards/ObstacleBase.h"

class SoundEventSO;

class DecorationAnimator final : public ObstacleBase {
public:
    Ref<Animator> animator;                               // without one, it is the animator on the same object
    bool playAnimationOnHit = true;
    std::string animationClip;                            // the state of the animator that is played
    bool playParticlesOnHit = false;
    Ref<Template> particlesPrefab;

    Ref<SoundEventSO> hitSound;

    void Start() override;
    void ResetState() override;
    void Describe(Fields& f);
protected:
    void OnPlayerHit(GameObject* player) override;
};
