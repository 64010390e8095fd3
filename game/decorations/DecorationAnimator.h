// A prop that answers when the player runs through it: it moves, or something flies off it.
#pragma once
#include "engine/scene/animator.h"
#include "game/hazards/ObstacleBase.h"

class SoundEventSO;

class DecorationAnimator final : public ObstacleBase {
public:
    Ref<Animator> animator;                               // none: its own
    bool playAnimationOnHit = true;
    std::string animationClip;                            // the state of the animator that is played
    bool playParticlesOnHit = false;
    Ref<Template> particlesPrefab;

    Ref<SoundEventSO> hitSound;

    void Start() override;
    void Describe(Fields& f);
protected:
    void OnPlayerHit(GameObject* player) override;
};
