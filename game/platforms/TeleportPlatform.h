// Takes the player to its exit. Meanwhile he is shown as a light, which stays in place until the road has brought the exit to it.
#pragma once
#include "game/level/PlatformBase.h"
#include "engine/scene/object.h"

class IPlayerController;
class PortalBeam;
class SoundEventSO;

class TeleportPlatform final : public PlatformBase {
public:
    Vec2 exitOffset{10, 0};                               // relative to the platform; after a change call UpdateExitPortalPosition
    Ref<Template> exitPortalPrefab;                       // shown at the exit
    float invincibilityDuration = 0.5f;                   // seconds after arriving
    float launchForce = 18;                               // units per second, upwards out of the exit
    Ref<Template> portalStreamVfxPrefab;                  // it streams from here towards the exit
    Ref<Template> entryVfxPrefab, exitVfxPrefab;
    Ref<Template> travelVfxPrefab;                        // what the player looks like on the way
    Color entryFlashColor{0, 0.9f, 1, 0.7f};
    float flashSize = 4.5f, flashDuration = 0.3f, flashGlowIntensity = 3;
    Ref<SoundEventSO> teleportSound, arrivalSound;

    bool HasExitPoint() const { return Dot(exitOffset, exitOffset) > 0.01f; }
    Vec3 GetExitPosition() const { return gameObject->Position() + Vec3(exitOffset); }
    void SpawnExitPortal();                               // has an effect only once
    void UpdateExitPortalPosition();
    bool IsTeleporting() const { return bool(_traveller); }
    static bool IsCarrying() { return _latest && _latest->IsTeleporting(); }   // true if any platform carries the player: only one can at a time

    void Initialize() override;
    void ApplyOverrides(const PlatformRuntimeOverrides& overrides) override;
    void Awake() override;
    void Start() override { UpdateExitPortalPosition(); }
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    Routine Teleport();
    void PutDown();
    void SpawnPortalStreamVfx();
    static inline Ref<TeleportPlatform> _latest;
    Ref<IPlayerController> _traveller;                    // the player that is being teleported
    bool _hidden = false;                                 // he is shown as a light now
    Ref<GameObject> _exitPortalInstance, _travelVfx;
    Ref<PortalBeam> _beam;                                // the beam is on this object or below it, and may be absent
};
