// Platforms and pads that throw the player up, or aside.
#pragma once
#include "game/core/IGroundListener.h"
#include "game/platforms/MovingPlatform.h"

class SoundEventSO;
class Template;

// Its surface grows for a moment when it throws.
class BouncePlatform final : public PlatformBase, public IGroundListener {
public:
    float jumpForce = 18;                                 // units per second
    float popMultiplier = 1.1f, popDuration = 0.1f, shrinkDuration = 0.3f;
    bool triggerMode = false;                             // a trigger to run through, instead of a surface to land on
    Ref<SoundEventSO> bounceSound;

    void Awake() override;
    void ApplyOverrides(const PlatformRuntimeOverrides& overrides) override;
    void OnPlayerLanded(IPlayerController& player) override { if (!triggerMode) Bounce(player); }
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    void Bounce(IPlayerController& player);
    Routine Pop();
    Ref<GameObject> _visualTarget;                        // the child "VisualContainer/Plane", which may be absent
    Vec3 _visualScale;
    RoutineHandle _pop;
};

class TrampolinePlatform final : public MovingPlatformBase, public IGroundListener {
public:
    float jumpForce = 15;
    Ref<SoundEventSO> bounceSound;
    void OnPlayerLanded(IPlayerController& player) override;
    void Describe(Fields& f);
};

// Also throws other objects. One that is already rising is thrown higher.
class Trampoline final : public Component, public IGroundListener {
public:
    float bounceVelocity = 15;
    std::string targetTag = "Player";                     // without a tag, it throws anything with a body
    Ref<SoundEventSO> bounceSound;

    void OnPlayerLanded(IPlayerController& player) override;
    void OnCollisionEnter(const Collision& touch) override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    float Thrown(float velocityY) const;
};

class BounceDirectional final : public Component, public IGroundListener {
public:
    Vec2 direction{0.7f, 1};                              // a direction of zero means straight up
    float force = 20;                                     // units per second
    bool resetVelocity = true;                            // when off, the throw is added to the speed at which the player rises or falls
    bool triggerMode = true;                              // a trigger to run through, instead of a surface to land on
    Ref<SoundEventSO> bounceSound;
    Ref<Template> bounceVfx;

    Vec2 Thrown() const;
    void Awake() override;
    void OnPlayerLanded(IPlayerController& player) override { if (!triggerMode) Bounce(player); }
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    void Bounce(IPlayerController& player);
};

// Throws the player up a little when he enters it, then pauses for a while.
class GravityFlipPlatform final : public Component {
public:
    float flipDuration = 2;                               // seconds until it works again
    float gravityMultiplier = 1;                          // multiplies a throw of 10 units per second
    bool allowReTrigger = false;
    Ref<SoundEventSO> flipSound;
    Ref<Template> flipVfx;

    float Thrown() const;
    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    Routine Rest() { co_await Seconds(flipDuration); }
    RoutineHandle _flipping;
};
