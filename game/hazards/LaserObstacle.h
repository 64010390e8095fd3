// A beam that hurts the player: always on, in pulses, or switched on as he comes near. Before it lights up, its emitter charges and
// a thin line shows where it will be.
#pragma once
#include "game/hazards/ObstacleBase.h"
#include "game/level/SpawnOverrides.h"

class BoxCollider;
class LineRenderer;
class Material;
class SoundEventSO;
class SoundLoop;
class SpriteRenderer;
class Template;

class LaserObstacle final : public ObstacleBase, public ILaser {
public:
    LaserMode mode = LaserMode::Pulsing;
    BeamDirection direction = BeamDirection::Down;        // a direction in the world
    Vec2 customDirection{0, -1};
    float maxBeamLength = 20, beamWidth = 0.3f;
    LayerMask collisionLayers{AllLayers};                 // what stops the beam
    Vec2 originOffset;                                    // the place where the beam leaves the emitter. It rotates with the object

    // ---- how it looks and sounds ----
    Ref<Material> beamMaterial;                           // none: a plain line in `beamColor`
    Color beamColor{1, 0, 0, 1}, coreColor;
    float beamIntensity = 2;
    Ref<Template> impactEffectPrefab;                     // it appears where the beam hits something, and is drawn spraying to the right
    float impactScale = 1;
    Ref<GameObject> head;                                 // it turns the way the laser shoots, and is drawn for a beam that goes down
    Ref<SpriteRenderer> lamp;                             // the lamp grows while the laser charges
    Ref<SoundEventSO> activateSound, passSound;           // activateSound: when it lights up near the player. passSound: when he passes it
    Ref<SoundEventSO> loopSound;                          // it plays while the beam is on near the player
    float volume = 0.5f;                                  // the volume of loopSound

    // ---- when it is on ----
    float activeDuration = 1.5f, inactiveDuration = 1;    // seconds for the mode Pulsing, which begins with the inactive part
    float startPhase = 0;                                 // the part of the cycle that is already over at the start, 0 to 1
    float deactivateDistance = 2, reactivateOffset = 0.5f;   // units ahead of the player. Between the two, a laser in the mode Proximity is off

    bool IsLaserActive() const { return _isLaserActive; }
    bool BurnsIn(float seconds) const;                    // tells whether the laser will be on in so many seconds
    Bounds BeamBounds() const;                            // the beam's place in the world, also while it is off
    void ApplyRuntimeOverrides(const LaserSpawnOverrides& overrides) override;

    void Awake() override;
    void OnEnable() override { Restart(); }
    void OnSpawn() override { Restart(); }                // the pool has reset the overrides
    void OnDisable() override { SetLaserActive(false); }
    void LateUpdate() override;                           // runs after the road has moved
    void Describe(Fields& f);

protected:
    bool CanProcessTrigger(Collider&) const override { return _isLaserActive; }
    void OnPlayerHit(GameObject* player) override;

private:
    void Restart();
    void SetLaserActive(bool active);
    bool ShouldBurn(float ahead) const;
    float Charge(float ahead) const;                      // from 0 to 1, just before the beam lights up
    float Phase(float seconds) const;                     // position in the cycle so many seconds from now
    Vec2 GetBeamDirection() const;
    void UpdateBeam();
    void ShowBeam(float charge);

    Ref<LineRenderer> _line;
    Ref<SoundLoop> _hum;                                  // empty without loopSound
    Ref<BoxCollider> _beamCollider;
    Ref<GameObject> _impact;
    bool _isLaserActive = false, _passed = false;
    float _time = 0;                                      // seconds since the laser began
    Vec2 _origin, _end;
};
