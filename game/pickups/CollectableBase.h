// The base of every pickup: decides when it may be taken, lets magnets pull it, plays its sound and effect, and goes back
// to its pool. What collecting means is up to the derived classes.
#pragma once
#include "engine/physics/collider.h"
#include "game/core/IPoolable.h"
#include "game/core/LevelItemBase.h"
#include "game/player/IMagnetizable.h"
#include <optional>

class Animator;
class AudioSource;
class Body;
class BurstMotion;
class BurstMotionConfigSO;
class CollectFX;
class CollectFXConfigSO;
class MagnetMovement;
class SoundEventSO;
class SpriteRenderer;
struct AnimatorState;

class CollectableBase : public LevelItemBase, public IPoolable, public IMagnetizable {
public:
    virtual bool CanCollect(GameObject* collector) const;
    virtual void Collect(GameObject* collector);
    virtual void OnCollected();                           // called when the effect is over: the pickup goes back to the pool
    void ReturnToPool();
    bool IsCollected() const { return collected; }        // already true while the effect plays

    void StartMagnet(GameObject* target, float speed) override;
    void StopMagnet();
    void DisableMagnet();                                 // also stops the pickup

    // Thrown out of a chest or an enemy: velocity in units, spin in degrees per second.
    void InitBurst(Vec2 velocity, float spin, std::optional<float> overrideLife = {});
    void InitBurst(BurstMotionConfigSO* config, Vec2 velocity, float spin, std::optional<float> overrideLife = {});
    bool IsInBurstMotion() const;

    Ref<SoundEventSO> collectSoundEvent;
    Ref<BurstMotionConfigSO> burstConfig;
    Ref<CollectFXConfigSO> collectFXConfig;               // none: it floats up and fades
    Ref<AudioSource> audioSource;                         // the one on this object, for other code to play sounds with
    Ref<Animator> animator;                               // none: the one on this object. Leaving a state with onExit: DestroyOnExit ends the pickup
    bool useAnimator = true;

    void SetPoolPrefab(const Template* prefab) override { _poolPrefab = prefab; }
    const Template* GetPoolPrefab() const { return _poolPrefab.get(); }

    // The pool calls these more than once in a row; each repetition leaves the same state.
    void OnSpawn() override;
    void OnDespawn() override;

    void Awake() override;
    void OnEnable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override { OnTriggerEnter(other); }   // this is for a player who touched it before it could be collected
    void Describe(Fields& f);

protected:
    virtual SoundEventSO* CollectSoundEvent() const { return collectSoundEvent.get(); }
    virtual void PlayCollectFX();
    virtual Routine FloatAndFade(float duration, float distance);
    void SetAlpha(float alpha);
    SpriteRenderer* Face() const { return _spriteRenderer.get(); }   // may be nullptr

    bool collected = false;

private:
    void ResetToActiveState();
    void OnAnimatorStateExit(const AnimatorState& state);

    Ref<const Template> _poolPrefab;                      // the template it was spawned from
    Ref<Collider> _collider;
    Ref<Body> _rigidbody;
    Ref<SpriteRenderer> _spriteRenderer;
    Ref<BurstMotion> _burstMotion;
    Ref<CollectFX> _collectFX;
    Ref<MagnetMovement> _magnetMovement;
};
