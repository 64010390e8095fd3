#include "game/tutorial/SpineHandTutorialAnimator.h"
#include "engine/skeleton/graphic.h"
#include "game/player/SpineAnimator.h"

COMPONENT(SpineHandTutorialAnimator)
void SpineHandTutorialAnimator::Describe(Fields& f) { FIELDS(skeletonGraphic, animationName, gestureType, autoPlay, loop, defaultMix); }

void SpineHandTutorialAnimator::PlayAnimation(bool looping) {
    if (auto* entry = SpineAnimator{skeletonGraphic.get()}.Play(animationName, looping)) entry->mixDuration = defaultMix;
}

void SpineHandTutorialAnimator::SetFrozen(bool frozen) { if (skeletonGraphic) skeletonGraphic->frozen = frozen; }
void SpineHandTutorialAnimator::SetVisible(bool visible) { if (skeletonGraphic) skeletonGraphic->color = Color().WithAlpha(visible); }
void SpineHandTutorialAnimator::SetTimeScale(float timeScale) { if (skeletonGraphic) skeletonGraphic->timeScale = timeScale; }

void SpineHandTutorialAnimator::SetSkin(const std::string& skinName) { SpineAnimator{skeletonGraphic.get()}.SetSkin(skinName); }
