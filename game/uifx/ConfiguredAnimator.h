// Plays an AnimationConfigSO on an object: SpriteAnimator on a sprite, UIAnimator on the canvas, TransformAnimator anywhere.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include "game/ui/AnimHelper.h"
#include "game/uifx/AnimationConfigSO.h"

namespace Animation {

class ConfiguredAnimator : public Component {
public:
    void Play();                                          // restarts it, from the current values
    void Stop();                                          // leaves everything as it is
    virtual void ResetToInitial();
    void SetConfig(AnimationConfigSO* newConfig) { config = newConfig; }   // it applies from the next Play on
    void SetTarget(GameObject* newTarget);
    bool IsPlaying() const { return bool(_currentAnimation); }   // also during its delays
    Event<> OnAnimationStart, OnAnimationComplete;

    void Awake() override;
    void OnEnable() override { if (playOnEnable) Play(); }
    void Start() override { if (playOnStart) Play(); }
    void OnDisable() override;
    void Describe(Fields& f);
protected:
    using Callback = AnimHelper::Callback;
    virtual RoutineHandle Animate(const AnimationConfigSO& c, Callback then);   // this one plays what every object can do
    virtual void Remember();
    // Some animations end where they began. This puts one back there that was interrupted, or the next one would end where it was.
    virtual Callback WayBack(AnimationType type) const;

    Ref<AnimationConfigSO> config;
    Ref<GameObject> target;                               // none: the object itself
    bool playOnEnable = false, playOnStart = false;
private:
    void ExecuteAnimation();
    void HandleComplete();
    void Hold(RoutineHandle started) { if (started) _currentAnimation = started; }   // an animation that ends at once has already started the next one

    RoutineHandle _currentAnimation;
    Callback _putBack;                                    // for the animation that runs now
    Vec3 _initialScale, _initialPosition;
    Quat _initialRotation;
};

class TransformAnimator final : public ConfiguredAnimator {};

class SpriteAnimator final : public ConfiguredAnimator {
public:
    void ResetToInitial() override;
protected:
    RoutineHandle Animate(const AnimationConfigSO& c, Callback then) override;
    void Remember() override;
    Callback WayBack(AnimationType type) const override;
private:
    Ref<SpriteRenderer> _spriteRenderer;
    Color _initialColor;
};

// Also shows and hides an element with a canvas group.
class UIAnimator final : public ConfiguredAnimator {
public:
    void Show(bool animate = true);
    void Hide(bool animate = true);                       // the element can be touched until it is gone
    bool IsVisible() const;
    void ResetToInitial() override;
protected:
    RoutineHandle Animate(const AnimationConfigSO& c, Callback then) override;
    void Remember() override;
private:
    bool Fades(AnimationType type) const;                 // whether it can play that now
    void DisableInteraction();
    Ref<CanvasGroup> _canvasGroup;
    float _initialAlpha = 1;
};
}
