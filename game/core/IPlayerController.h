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

    // ---- its state ----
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
    virtual float FallSpeed() const { return 0; }         // units per second; in OnLand: the speed of the landing
    virtual float VelocityY() const { return 0; }         // units per second, up
    virtual float PushSpeed() const { return 0; }         // the speed that is left of a throw along the road
    virtual Collider* Ground() const { return nullptr; }  // where it stands, or stood last
    // The units by which its picture is still lower, after it was lifted onto an edge. Negative: higher, before the gate.
    virtual float SunkBy() const { return 0; }

    // ---- hazards and power-ups ----
    virtual void OnHit(const std::string& cause) = 0;     // may cost a life
    virtual void SetInvincible(float duration) = 0;
    virtual void Protect(float) {}                        // makes him invincible for so many seconds, shown as a bubble and not as after a hit
    virtual void RemoveInvincibility() = 0;
    virtual void EnableDoubleJump(bool enabled) = 0;
    virtual void EnableShield(bool enabled, float duration) = 0;
    virtual void EnableMagnet(bool enabled) = 0;
    virtual void EnableAutoMode(bool enabled) = 0;

    // ---- moved from outside ----
    // Throws the character, in units per second. An upward y acts like a jump, a y of 0 or less only has an effect in the air, and x
    // makes the world scroll faster for a moment.
    virtual void Throw(Vec2 velocity) = 0;
    void ApplyExternalBounce(float bounceForce) { Throw({0, bounceForce}); }
    virtual void SetGravityFactor(float) {}               // it lasts until the character stands on other ground
    virtual void ForceIdle() = 0;                         // ends all motion, so that he stands
    virtual void StartRunOut(float targetWorldX, float speed) = 0;
    virtual void StopRunOut() = 0;
    // Puts the character on the ground below the probe, or at the fallback height unless that is not a number.
    virtual bool TryPrepareRunOutGrounding(Vec2 groundProbeOrigin, float groundProbeDistance, float fallbackGroundY) = 0;

    // ---- what happens to it ----
    Event<> OnJump;                                       // raised for a jump from the ground, and for a bounce
    Event<> OnDoubleJump;                                 // raised for a jump from the air
    Event<> OnJumpCoin;                                   // a jump that earns a coin
    Event<> OnLand;
    Event<> OnSlide, OnStartSlide, OnEndSlide;
    Event<> OnDashStarted, OnDashEnded;
    Event<float> OnDashUpdate;                            // passes the progress, 0 to 1
    Event<> OnDownDash;
    Event<Collider*> OnDownDashLanded;                    // passes the ground, or nullptr if it isn't known
    Event<bool> OnShieldToggled, OnMagnetToggled;
    Event<> OnShieldBreak;                                // raised when the shield's time has run out
};
