// A place on the road that starts a hack when the player runs through it: winning pays coins, losing costs nothing.
#pragma once
#include "engine/scene/component.h"

class Template;

class MicroGameTrigger final : public Component {
public:
    std::string microGameId = "hack_timing";
    bool randomInstead = false;
    float localCooldown = 10;                             // real seconds between two hacks
    bool requireKeyPress = false;
    std::string actionKey = "E";
    Ref<GameObject> prize;                                // seen until it is paid
    Ref<Template> paidEffect;

    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Update() override;
    void Describe(Fields& f);
private:
    void TryLaunch();
    void ShowPaid();
    double _lastLaunchTime = -999;
    bool _playerInside = false;
};
