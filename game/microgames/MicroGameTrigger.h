// A place on the road that starts a hack when the player runs through it. Winning pays coins, and can change the road that follows; losing
// costs nothing.
#pragma once
#include "engine/scene/component.h"
#include "game/microgames/MicroGameCatalogSO.h"
#include "game/player/IMagnetizable.h"

class ItemBurstConfigSO;
class SoundEventSO;
class Template;

class MicroGameTrigger final : public Component, public IMagnetizable {
public:
    std::string microGameId = "hack_timing";
    bool randomInstead = false;                           // any hack instead of that one
    std::vector<MicroGameChoice> weightedMicroGames;      // if there are any, it is always one of these
    float localCooldown = 10;                             // real seconds between two hacks
    bool requireKeyPress = false;
    std::string actionKey = "E";
    Ref<GameObject> prize;                                // seen until it is paid
    Ref<Template> paidEffect;
    Ref<GameObject> locks;                                // each object in it disappears when the hack is won, as soon as the player sees it
    Ref<Template> unlockEffect;
    Ref<SoundEventSO> unlockSound;
    Ref<ItemBurstConfigSO> unlockLoot;                    // flies out of each lock
    Ref<GameObject> reward;                               // appears when the hack is won

    void StartMagnet(GameObject*, float) override {}      // it stays where it is, and so does what it locks
    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    void TryLaunch();
    void ShowPaid();
    Routine OpenLocks();
    double _lastLaunchTime = -Infinity;                   // unscaled time
    bool _playerInside = false;
};
