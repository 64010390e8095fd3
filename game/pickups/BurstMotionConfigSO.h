// How an item flies that is thrown out of a chest or an enemy. World units and seconds of game time.
#pragma once
#include "engine/scene/object.h"
#include "engine/scene/assets.h"

class BurstMotionConfigSO : public Asset {
public:
    float gravity = -25;
    float linearDamping = 0.5f;                           // per second
    float angularDamping = 0.97f;                         // share of the spin that is left after a second
    bool useWorldScrolling = true;
    float parallaxMultiplier = 1;                         // share of the scrolling that it follows

    bool enableBounce = true;
    LayerMask bounceLayers{1};
    float bounciness = 0.4f;                              // share of the vertical speed that a bounce gives back
    float minBounceVelocity = 0.5f;                       // slower: it settles
    float horizontalDampingOnBounce = 0.8f;
    float bounceSpinRange = 90;                           // degrees per second, at random either way
    float raycastDistance = 0.5f;                         // beyond what it falls in a frame
    float raycastOriginOffsetY = 0;

    bool magnetEnabled = true;
    float magnetForce = 25;                               // units per second, far from the target
    float magnetAccelerationDistance = 5;                 // nearer, it is pulled up to three times as fast

    bool animateScale = true;
    float startScale = 0.3f, scaleAnimDuration = 0.15f;
    float lifeTime = 4;                                   // 0: for ever
    float fadeOutDuration = 0.3f;                         // at the end of its life
    float offScreenDespawnMargin = 5;                     // beyond the left edge of the view

    bool collectableDuringBurst = true;
    float collectDelay = 0;

    void Describe(Fields& f);
};
