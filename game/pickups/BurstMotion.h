// The flight of a thrown item: it falls, bounces, spins, follows the scrolling world and can be caught by a magnet.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/assets.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include <optional>

class CollectableBase;
class SpriteRenderer;

// How an item flies that is thrown out of a chest or an enemy. World units and seconds of game time.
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
    float minBounceVelocity = 0.5f;                       // an item that is slower settles
    float horizontalDampingOnBounce = 0.8f;
    float bounceSpinRange = 90;                           // degrees per second, at random either way
    float raycastDistance = 0.5f;                         // counts from the place to which it falls in this frame
    float raycastOriginOffsetY = 0;

    bool magnetEnabled = true;
    float magnetForce = 25;                               // units per second, far from the target
    float magnetMaxSpeed = 30;                            // has no effect
    float magnetAccelerationDistance = 5;                 // an item that is nearer to its target is pulled up to three times as fast

    bool animateScale = true;
    float startScale = 0.3f, scaleAnimDuration = 0.15f;
    float lifeTime = 4;                                   // seconds; with 0, it stays for ever
    float fadeOutDuration = 0.3f;                         // seconds at the end of its life
    float offScreenDespawnMargin = 5;                     // the distance from the left edge of the view at which it is removed

    bool collectableDuringBurst = true;
    float collectDelay = 0;

    void Describe(Fields& f);
};

class BurstMotion : public Component {
public:
    // Velocity in units, spin in degrees per second. Without a config: its defaults. A lifetime of 0 or less counts as none.
    void Init(BurstMotionConfigSO* config, Vec2 velocity, float spin, std::optional<float> overrideLife = {});
    void Init(Vec2 velocity, float spin, std::optional<float> overrideLife = {}) { Init(nullptr, velocity, spin, overrideLife); }
    void StartMagnet(GameObject* target, float force = 0);   // with a force of 0, the config's applies
    void StopMagnet();
    void Stop();                                          // leaves the item where it is
    void Despawn();

    bool IsActive() const { return _active; }
    bool CanBeCollected() const;
    BurstMotionConfigSO* Config() const { return _config.get(); }

    void Awake() override;
    void Update() override;
    void OnDisable() override { EndFlight(); }
    void Describe(Fields& f);

private:
    void Grow(float dt);
    bool EndsLife();
    void Fly(float dt);
    void Bounce(Vec3& place, float dt);
    void FollowMagnet(float dt);
    void StartFromHere();                                 // from its present place, it moves along with the world
    void EndFlight();
    void RestoreColor();

    Ref<BurstMotionConfigSO> _config;                     // if none was given, it has the defaults
    Ref<SpriteRenderer> _spriteRenderer;
    Ref<CollectableBase> _collectable;
    Color _initialColor;

    float _lifeTime = 0, _magnetForce = 0;                // these are the config's, unless the flight has its own
    Vec2 _velocity;
    float _angularVel = 0, _alive = 0, _scaleTimer = 0, _targetScale = 1;
    bool _active = false, _isGrounded = false;
    Ref<GameObject> _magnetTarget;                        // without a target, the item flies
    double _initialX = 0;                                 // the x at the start, plus the distance that the world had scrolled then
    float _localOffsetX = 0;                              // how far the item has flown since the start
};
