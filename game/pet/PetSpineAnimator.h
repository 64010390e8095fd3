// The pet's skeleton, in the run and in menus: what it wears at its stage, and what it plays. A skeleton that lacks an animation
// shows the next best.
#pragma once
#include "game/player/SpineAnimator.h"

class PetAnimationsSO;
class PetData;
class SkinData;

class PetSpineAnimator {
public:
    bool Initialize(SkeletonPlayer* figure, const PetData& pet);   // whose visuals have to be loaded. It runs
    bool IsReady() const { return bool(_spine); }
    void SetSkin(const SkinData& skin);                   // below what its stage has brought it
    void SetMix(float seconds);                           // 0 or less changes nothing
    const std::string& CurrentAnimation() const { return _spine.CurrentAnimation(); }
    bool IsRunning() const;

    void PlayRun();
    void PlayIdle();
    TrackEntry* PlayNextIdle();                           // once; nullptr when there is none
    TrackEntry* PlayCheer();                              // once; nullptr when there is none
    void PlaySpecial();
    void PlayJumpSequence();
    void PlayJumpDown();
    void PlayLanding();
    void KeepPace();                                      // the run follows the speed of the world
private:
    SpineAnimator _spine;
    Ref<PetAnimationsSO> _animConfig;
    std::string _stageSkin;
    int _idleState = -1;
};
