// Plays the effect of a pickup that is collected, then calls back. A stopped effect doesn't call back.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/assets.h"
#include "engine/scene/component.h"
#include <functional>

class SpriteRenderer;

// How a pickup vanishes when it is taken. Durations in seconds of game time, distances in world units.
ENUM(CollectAnimationType, None, SquashPop, FloatAndFade, ScalePunch, Custom)

class CollectFXConfigSO : public Asset {
public:
    CollectAnimationType animationType = CollectAnimationType::SquashPop;
    float startDelay = 0;

    float squashUpScale = 1.25f, squashUpDuration = 0.06f;
    float squashDownScale = 0.85f, squashDownDuration = 0.05f;
    float punchScale = 1.3f, punchDuration = 0.1f;        // the pickup grows over half of the duration
    float totalDuration = 0;                              // only Custom uses this, and only waits

    // Squash and punch end by shrinking.
    float shrinkDuration = 0.12f, shrinkEndScale = 0.05f;
    Curve shrinkCurve;                                    // none: linear
    bool floatUp = false;                                 // rises while it shrinks

    float floatDistance = 1, floatDuration = 0.5f;
    Curve floatCurve;                                     // none: linear
    bool fadeOutDuringShrink = true, rotateWhileShrinking = true;   // while it floats, too
    float rotateSpeed = 540;                              // degrees per second

    Ref<Template> collectParticlePrefab;
    Vec3 particleOffset;
    bool particlesFollowObject = false;

    void Describe(Fields& f);
};

class CollectFX : public Component {
public:
    void Play(CollectFXConfigSO* config, std::function<void()> onComplete);   // without a config: complete at once
    void PlayDefault(std::function<void()> onComplete);   // a squash and a pop
    void Stop();
    bool IsPlaying() const { return _isPlaying; }

    void Awake() override;
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);

private:
    Routine Run(Ref<CollectFXConfigSO> config);
    Routine ScaleTo(Vec3 target, float duration);
    Routine ShrinkFadeSpin(Ref<CollectFXConfigSO> config);
    Routine FloatAndFade(Ref<CollectFXConfigSO> config);
    void Spin(const CollectFXConfigSO& config);
    void SetAlpha(float alpha);
    void SpawnParticles(const CollectFXConfigSO& config);
    void LetParticlesGo();

    Ref<SpriteRenderer> _spriteRenderer;
    Ref<GameObject> _followingParticles;
    RoutineHandle _fxRoutine;
    Vec3 _originalScale{1, 1, 1};
    bool _isPlaying = false;
    std::function<void()> _pendingCallback;
};
