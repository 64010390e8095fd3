// Surfaces that change how the player runs: slippery, slow, fast.
#pragma once
#include "game/core/IGroundListener.h"
#include "game/level/PlatformBase.h"

class PhysicsMaterial;
class SoundEventSO;
class Template;

// It can also change the player's gravity, so that he jumps farther.
class SlipperyPlatform final : public PlatformBase, public IGroundListener {
public:
    Ref<PhysicsMaterial> slipperyMaterial;                // the material of its box or polygon while the player touches it
    float gravityMultiplier = 1;                          // it applies to the player until he stands on other ground
    bool modifyGravityWhileOn = false;

    void Awake() override;
    void OnPlayerLanded(IPlayerController& player) override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionExit(const Collision& collision) override;
    void Describe(Fields& f);
private:
    Ref<Collider> _surface;                               // if null, no material is changed
    Ref<PhysicsMaterial> _originalMaterial;
};

// The world is slow while the player is in it.
class SlowZonePlatform final : public Component {
public:
    float speedMultiplier = 0.6f;
    float restoreDelay = 0.2f;                            // seconds after leaving it

    void Awake() override;
    void Update() override;
    void OnDisable() override { Restore(); }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Describe(Fields& f);
private:
    void Restore();
    bool _active = false;
    float _restoreTimer = 0;
};

class SpeedBoostPad final : public Component {
public:
    float boostForce = 20;                                // units per second along the road. The push fades
    bool zeroVertical = false;                            // when on, it ends a jump or a fall
    float invincibility = 0;                              // seconds
    Ref<SoundEventSO> boostSound;
    Ref<Template> boostVfx;

    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
};
