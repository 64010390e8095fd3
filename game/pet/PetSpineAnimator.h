// The pet's skeleton in the run, and what it plays. A skeleton that lacks an animation shows the next best.
#pragma once
#include "game/player/SpineAnimator.h"

class PetAnimationsSO;
class PetData;

class PetSpineAnimator {
public:
    // In this object or below it; the pet's visuals have to be loaded. Without `other` it shows the pet's own skeleton.
    bool Initialize(GameObject* container, const PetData& pet, SkeletonData* other = nullptr);
    bool IsReady() const { return bool(_spine); }
    SkeletonRenderer* Renderer() const { return _renderer.get(); }   // nullptr before it is ready
    const std::string& CurrentAnimation() const { return _spine.CurrentAnimation(); }
    bool IsRunning() const;
    void SetMix(float seconds);                           // 0 or less changes nothing

    void PlayRun();
    void PlayIdle();
    void PlaySpecial();
    void PlayJumpSequence();
    void PlayJumpDown();
    void PlayLanding();
    void KeepPace();                                      // the run follows the speed of the world
    bool SetSkin(const std::string& skin) { return _spine.SetSkin(skin); }
private:
    SpineAnimator _spine;
    Ref<SkeletonRenderer> _renderer;
    Ref<PetAnimationsSO> _animConfig;
    int _idleState = -1;
};
