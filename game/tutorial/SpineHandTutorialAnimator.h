// Plays the animation of a hand that has a skeleton. What HandTutorialAnimator does with a still picture, the skeleton does itself.
#pragma once
#include "engine/scene/component.h"
#include "game/tutorial/HandTutorialAnimator.h"

class SkeletonGraphic;

class SpineHandTutorialAnimator final : public Component {
public:
    Ref<SkeletonGraphic> skeletonGraphic;
    std::string animationName;
    bool autoPlay = true;                                 // it starts when the object is shown
    bool loop = true;
    float defaultMix = 0.15f;                             // seconds of blending into the animation

    HandGestureType GestureType() const { return gestureType; }
    void Play() { PlayAnimation(loop); }
    void PlayOnce() { PlayAnimation(false); }
    void Freeze() { SetFrozen(true); }
    void Unfreeze() { SetFrozen(false); }
    void SetVisible(bool visible);
    void SetTimeScale(float timeScale);
    void SetSkin(const std::string& skinName);            // keeps the old skin if there is none of that name

    void OnEnable() override { if (autoPlay) Play(); }
    void Describe(Fields& f);
private:
    void PlayAnimation(bool looping);
    void SetFrozen(bool frozen);
    HandGestureType gestureType = HandGestureType::None;  // the gesture that is shown
};
