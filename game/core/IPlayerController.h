// What the run, power-ups, obstacles, effects and pets see of the player's character, and how they drive it.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"

class Collider;

ENUM(PlayerState, Running, Jumping, Sliding, Dead)        // a dash is no state: it can run in any of them

class IMagnetPowerUpTarget {
public:
    virtual ~IMagnetPowerUpTarget() = default;
    virtual void ApplyMagnetSettings(float radius, float force, LayerMask layers, float yOffset) = 0;
};

class IPlayerController : public IMagnetPowerUpTarget {
public:
    // ---- the scene object, its place and its parts ----
    virtual GameObject* SceneObject() const = 0;
    GameObject* SceneTransform() const { return SceneObject(); }
    template <class T> T* FindComponent() const { return SceneObject()->GetComponent<T>(); }
    template <class T> T* FindComponentInChildren(bool includeInactive = false) const { return SceneObject()->GetComponentInChildren<T>(includeInactive); }
    template <class T> std::vector<T*> FindComponentsInChildren(bool includeInactive = false) const {
        std::vector<T*> all;
        SceneObject()->GetComponentsInChildren(all, includeInactive);
        return all;
    }
    virtual Vec3 GetBodyCenter() const = 0;

    // ---- how it fares ----
    virtual PlayerState State() const = 0;
    virtual bool IsGrounded() const = 0;
    virtual bool IsDashing() const = 0;
    virtual bool IsDownDashing() const = 0;               // falling fast after a swipe down in the air
    virtual bool IsRunOutActive() const = 0;
    virtual bool IsInvincible() const = 0;
    virtual bool IsShieldEnabled() const = 0;
    virtual bool IsMagnetEnabled() const = 0;
    virtual bool IsDoubleJumpEnabled() const = 0;
    virtual bool IsAutoModeEnabled() const = 0;           // no gestures are read
    virtual float GetMagnetYOffset() const = 0;
    virtual float FallSpeed() const { return 0; }         // units per second; in OnLand that of the fall
    virtual float VelocityY() const { return 0; }         // units per second, up
    virtual float PushSpeed() const { return 0; }         // what is left of a throw along the road

    // ---- hazards and power-ups ----
    virtual void OnHit(const std::string& cause) = 0;     // may cost a life
    virtual void SetInvincible(float duration) = 0;
    virtual void Protect(float) {}                        // invincible for these seconds, in a bubble: nothing has hurt it
    virtual void RemoveInvincibility() = 0;
    virtual void EnableDoubleJump(bool enabled) = 0;
    virtual void EnableShield(bool enabled, float duration) = 0;
    virtual void EnableMagnet(bool enabled) = 0;
    virtual void EnableAutoMode(bool enabled) = 0;

    // ---- moved from outside ----
    // Whatever flings the character says so here. In units per second: up it flies like a jump, a speed of 0 or less only
    // counts in the air, and along the road the world rushes past for a moment.
    virtual void Throw(Vec2 velocity) = 0;
    void ApplyExternalBounce(float bounceForce) { Throw({0, bounceForce}); }
    virtual void SetGravityFactor(float) {}               // until it stands on other ground
    virtual void ForceIdle() = 0;                         // ends all motion and stands
    virtual void StartRunOut(float targetWorldX, float speed) = 0;
    virtual void StopRunOut() = 0;
    // Puts the character on the ground below the probe, or at the fallback height unless that is not a number.
    virtual bool TryPrepareRunOutGrounding(Vec2 groundProbeOrigin, float groundProbeDistance, float fallbackGroundY) = 0;

    // ---- what happens to it ----
    Event<> OnJump;                                       // from the ground, and by a bounce
    Event<> OnDoubleJump;                                 // from the air
    Event<> OnJumpCoin;                                   // a jump that earns a coin
    Event<> OnLand;
    Event<> OnSlide, OnStartSlide, OnEndSlide;
    Event<> OnDashStarted, OnDashEnded;
    Event<float> OnDashUpdate;                            // progress, 0 to 1
    Event<> OnDownDash;
    Event<Collider*> OnDownDashLanded;                    // the ground, where it is known
    Event<bool> OnShieldToggled, OnMagnetToggled;
    Event<> OnShieldBreak;                                // its time ran out
};
