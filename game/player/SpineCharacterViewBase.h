// A character drawn by its skeleton: turns what the character does into animations. There is one kind for the run
// (SpineCharacterViewWorld) and one for menus (SpineCharacterViewUI).
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/object.h"
#include "game/core/SoundEventSO.h"
#include "game/player/ICharacterRuntimeView.h"
#include "game/player/SpineAnimator.h"
#include "game/profile/CharacterVisualsSO.h"

class CharacterData;

// How the pictures of all characters behave.
class SpineViewConfigSO final : public Asset {
public:
    float runAnimSpeedMultiplier = 1;                     // a factor for the speed of the run, besides that of the world
    float minRunAnimTimeScale = 0.5f, maxRunAnimTimeScale = 3;

    float idleMinDelay = 1.5f, idleMaxDelay = 3.5f;       // seconds between two idle animations
    bool returnRunBetweenIdles = false;
    bool autoIdleForUI = true;                            // in menus, the character idles by itself

    std::string worldTintProperty = "_Color", worldBlackProperty = "_Black";   // these are values of the skeleton's shader

    bool flashUseBlackOverlay = true;                     // when on, the dark parts take the flash's colour
    Color flashColor{0, 0, 0, 1};
    float flashMinAlpha = 0;
    int flashPulses = 2;
    bool flashUseUnscaledTime = false;                    // this holds for the blinking as well

    int blinkTrack = 1;                                   // the eyes blink on this track
    float blinkMixDuration = 0.05f, blinkAlpha = 1;
    float doubleBlinkChance = 0.15f, doubleBlinkGap = 0.12f;
    void Describe(Fields& f);
};

// How the character shows that it was hit, and that it can't be hurt for a while.
class FlashEffectConfigSO final : public Asset {
public:
    float duration = 0.15f;                               // seconds of the flash
    Color color;
    float amount = 1;
    Curve curve = Curve::EaseInOut(0, 1, 1, 0);           // the strength over the duration, both 0 to 1
    Ref<SoundEventSO> flashSound;

    float blinkAlpha = 0.5f, blinkInterval = 0.2f;        // how the character blinks while it can't be hurt
    void Describe(Fields& f);
};

class SpineCharacterViewBase : public Component, public ICharacterRuntimeView {
public:
    Ref<SpineViewConfigSO> viewConfig;                    // has to be set before Initialize. Without one, a character in menus doesn't idle by itself

    // Shows this character, whose visuals have to be loaded. Before that, nothing else has an effect.
    void Initialize(const CharacterData* data);

    void Celebrate();                                     // cheers once, and then idles
    void CatchBreath();                                   // plays for as long as nothing else does

    // Idle animations with pauses between them; what isn't given comes from the configuration.
    void StartIdleCycle(std::optional<float> minDelay = {}, std::optional<float> maxDelay = {}, std::optional<bool> returnToRun = {});
    void StopIdleCycle();
    void StartBlinkOverlay();                             // lets the eyes blink
    void StopBlinkOverlay();

    // ---- ICharacterRuntimeView: see there ----
    void PlayRun() override;
    void PlayIdle() override;
    void PlayJumpStart() override;
    void PlayJump() override;
    void PlaySlide() override;
    void PlayDash() override;
    void PlayDeath() override;
    void SetIsGrounded(bool grounded) override;
    void SetIsSliding(bool sliding) override;
    void SetYVelocity(float yVelocity) override;
    void SetSkin(const SkinData* skin) override;
    void Flinch() override;
    void Flash(const FlashEffectConfigSO* config) override;
    void StartAlphaBlink(float duration, float blinkAlpha, float interval) override;
    void StopAlphaBlinkImmediate() override;
    GameObject* GetTransform() override { return gameObject; }

    void OnEnable() override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);

protected:
    // The skeleton in this object or below it, or a new one; it shows these visuals from then on. Nullptr when that isn't possible.
    virtual SkeletonPlayer* AcquireSkeleton(const CharacterVisualsSO* visuals) = 0;
    template <class Kind> Kind* FindOrAddSkeleton(const char* name);
    virtual bool IdlesByItself() const { return false; }
    const SpineViewConfigSO& Config() const;

    // ---- colours ----
    virtual void BeginFlash(const FlashEffectConfigSO& flash) = 0;
    virtual void ShowFlash(float strength) = 0;           // 0 to 1
    virtual void EndFlash() { RestoreColors(); }
    virtual void ShowAlpha(float alpha) = 0;              // with an alpha of 1, it looks as it does without effects
    virtual void RestoreColors() = 0;

    Ref<GameObject> skeletonContainer;                    // none: this object
    float jumpDownVelocityThreshold = 0.2f;               // units per second, down: from here on it falls

private:
    const CharacterAnimationsSO& Names() const;
    void PlayOver(int track, const std::string& animation, float weight, float mixDuration);   // plays it once, over the first track
    bool IsShown(const std::string& move) const;
    bool IsDashShown() const;
    bool FollowsWorldSpeed(const TrackEntry& entry) const;
    float RunTimeScale() const;
    struct IdlePauses { float shortest, longest; bool returnToRun; };
    Routine IdleCycle(IdlePauses pauses);
    void BlinkOnce();
    Routine BlinkNowAndThen(float minDelay, float maxDelay);
    Routine FlashOnce(Ref<const FlashEffectConfigSO> flash);
    Routine BlinkFor(float duration, float alpha, float interval);

    SpineAnimator _spine;                                 // it has no skeleton before it is initialised
    Ref<CharacterAnimationsSO> _names;
    std::vector<std::string> _idles, _blinks;
    int _idleState = -1;
    std::optional<IdlePauses> _idling;                    // kept while it is hidden, so that it idles on
    bool _grounded = false, _inAir = false, _rising = false, _jumped = false, _sliding = false;
    RoutineHandle _idleRoutine, _eyesRoutine, _flashRoutine, _blinkRoutine;
};

template <class Kind> Kind* SpineCharacterViewBase::FindOrAddSkeleton(const char* name) {
    GameObject* container = skeletonContainer ? skeletonContainer.get() : gameObject;
    Kind* found = container->GetComponentInChildren<Kind>(true);
    return found ? found : (new GameObject(name, container))->AddComponent<Kind>();
}
