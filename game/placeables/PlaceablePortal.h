// A portal that the player puts down. It leads to its twin, to a given object, or a given distance ahead.
#pragma once
#include "game/placeables/PlaceableBase.h"
#include "game/platforms/PortalRegistry.h"

class ParticleSystem;

ENUM(PortalMode, Paired, TargetPoint, RelativeOffset)

class PlaceablePortal final : public PlaceableBase {
public:
    PortalMode mode = PortalMode::Paired;
    std::string pairId = "A";
    Ref<GameObject> targetPoint;
    Vec2 relativeOffset{10, 0};
    float invincibilityDuration = 0.5f, cooldown = 0.3f;  // seconds
    bool resetVelocity = true;
    bool autoJumpAfterTeleport = false;
    float autoJumpForce = 12;                             // units per second
    Ref<ParticleSystem> enterVfx, exitVfx;
    Ref<SoundEventSO> teleportSound;

    const std::string& PairId() const { return pairId; }
    void SetPairId(const std::string& id);
    void LinkWith(PlaceablePortal* other);                // gives both portals a new id
    void SetTarget(GameObject* target);
    void SetOffset(Vec2 offset);
    PlaceablePortal* GetPairedPortal() const { return _registry.Other(this); }   // nullptr: it has none
    bool IsOnCooldown() const;

    void OnSpawn() override;
    void OnDespawn() override;
    void Awake() override;
    void OnEnable() override { Register(); }
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    void Register();
    void Unregister();
    std::optional<Vec3> FindDestination() const;
    Routine Teleport(Vec3 destination);

    static inline PortalRegistry<PlaceablePortal> _registry;
    double _lastUsedTime = -999;                          // game time
    bool _registered = false;
};
