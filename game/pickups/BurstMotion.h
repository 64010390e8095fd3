// The flight of a thrown item: it falls, bounces, spins, follows the scrolling world and can be caught by a magnet.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include <optional>

class BurstMotionConfigSO;
class CollectableBase;
class SpriteRenderer;

class BurstMotion : public Component {
public:
    // Velocity in units, spin in degrees per second. Without a config: its defaults. A lifetime of 0 or less counts as none.
    void Init(BurstMotionConfigSO* config, Vec2 velocity, float spin, std::optional<float> overrideLife = {});
    void Init(Vec2 velocity, float spin, std::optional<float> overrideLife = {}) { Init(nullptr, velocity, spin, overrideLife); }
    void StartMagnet(GameObject* target, float force = 0);   // 0: the config's
    void StopMagnet();
    void Stop();                                          // stays where it is
    void Despawn();

    bool IsActive() const { return _active; }
    bool CanBeCollected() const;
    BurstMotionConfigSO* Config() const { return _config.get(); }

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);

private:
    void Grow(float dt);
    bool EndsLife();
    void Fly(float dt);
    void Bounce(Vec3& place, float dt);
    void FollowMagnet(float dt);
    void EndFlight();
    void RestoreColor();

    Ref<BurstMotionConfigSO> _config;                     // its defaults, when none was given
    Ref<SpriteRenderer> _spriteRenderer;
    Ref<CollectableBase> _collectable;
    Color _initialColor;

    float _lifeTime = 0, _magnetForce = 0;                // the config's, unless the flight has its own
    Vec2 _velocity;
    float _angularVel = 0, _alive = 0, _scaleTimer = 0, _targetScale = 1;
    bool _active = false, _isGrounded = false;
    Ref<GameObject> _magnetTarget;                        // none: it flies
    double _initialX = 0;                                 // as if the world had never scrolled
    float _localOffsetX = 0;                              // flown since
};
