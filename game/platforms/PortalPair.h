// Two of these with the same id are linked: a player who runs into one comes out of the other at once.
#pragma once
#include "game/platforms/PortalRegistry.h"
#include "engine/scene/object.h"

class SoundEventSO;

ENUM(PortalRole, Auto, EntryOnly, ExitOnly, Bidirectional)   // Auto: the left one is the entry

class PortalPair final : public Component {
public:
    std::string portalId = "A";                           // only needs to be unique within a segment
    PortalRole role = PortalRole::Auto;
    float postInvincible = 0.3f;                          // seconds after arriving
    float reenterCooldown = 0.25f;                        // seconds
    bool onlyTeleportForward = true;
    Ref<SoundEventSO> sound;
    Ref<Template> effect;                                 // it appears at both ends

    void Register();
    void Unregister();
    PortalPair* GetOther() const { return registry.Other(this); }   // nullptr if the portal has no partner
    bool CanEnterThisPortal() const;

    void Awake() override;
    void OnEnable() override { Register(); }
    void OnDisable() override { Unregister(); }
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    void ShowWay() const;
    static inline PortalRegistry<PortalPair> registry;
    bool registered = false;
    double lastEnterTime = -999;                          // game time at which a player arrived here
};
