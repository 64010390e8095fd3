// How a pickup vanishes when it is taken. Durations in seconds of game time, distances in world units.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"

ENUM(CollectAnimationType, None, SquashPop, FloatAndFade, ScalePunch, Custom)

class CollectFXConfigSO : public Asset {
public:
    CollectAnimationType animationType = CollectAnimationType::SquashPop;
    float startDelay = 0;

    float squashUpScale = 1.25f, squashUpDuration = 0.06f;
    float squashDownScale = 0.85f, squashDownDuration = 0.05f;
    float punchScale = 1.3f, punchDuration = 0.1f;        // it grows over half of this
    float totalDuration = 0;                              // of Custom, which only waits

    // Squash and punch end with this.
    float shrinkDuration = 0.12f, shrinkEndScale = 0.05f;
    Curve shrinkCurve;                                    // none: linear
    bool floatUp = false;                                 // rises meanwhile

    float floatDistance = 1, floatDuration = 0.5f;
    Curve floatCurve;                                     // none: linear
    bool fadeOutDuringShrink = true, rotateWhileShrinking = true;   // while it floats, too
    float rotateSpeed = 540;                              // degrees per second

    Ref<Template> collectParticlePrefab;
    Vec3 particleOffset;
    bool particlesFollowObject = false;

    void Describe(Fields& f);
};
