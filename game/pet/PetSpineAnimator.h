// The pet's skeleton, in the run and in menus: its skin at each stage, and its animations. A skeleton that lacks an animation
// plays the closest one.
#pragma once
#include "game/player/SpineAnimator.h"

class PetAnimationsSO;
class PetData;
class SkinData;

class PetSpineAnimator {
public:
    bool Initialize(SkeletonPlayer* figure, const PetData& pet);   // the pet's visuals must be loaded; starts with the run animation
    bool IsReady() const { return bool(_spine); }
    void SetSkin(const SkinData& skin);                   // drawn below the skin of its stage
    void SetMix(float seconds);                           // 0 or less changes nothing
    const std::string& CurrentAnimation() const { return _spine.CurrentAnimation(); }
    bool IsRunning() const;

    void PlayRun();
    void PlayIdle();
    TrackEntry* PlayNextIdle();                           // plays the animation once. Returns nullptr if there is none
    TrackEntry* PlayCheer();                              // plays the animation once. Returns nullptr if there is none
    void PlaySpecial();
    void PlayJumpSequence();
    void PlayJumpDown();
    void PlayLanding();
    void KeepPace();                                      // lets the run follow the speed of the world
private:
    SpineAnimator _spine;
    Ref<PetAnimationsSO> _animConfig;
    std::string _stageSkin;
    int _idleState = -1;
};
