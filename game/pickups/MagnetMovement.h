// Pulls a pickup straight to its target.
#pragma once
#include "game/level/ObjectMover.h"

class MagnetMovement : public Component, public IPullsObject {
public:
    void Activate(GameObject* target, float speed);       // world units per second
    void Deactivate();
    bool IsActive() const { return _active; }
    bool IsPulling() const override { return _active; }

    bool completeOnceStarted = true;                      // when on, the end of the player's magnet doesn't stop a pull

    void Awake() override;
    void Update() override;
    void OnDisable() override { Deactivate(); }
    void Describe(Fields& f);
private:
    void OnMagnetDisabled();
    Ref<GameObject> _target;
    float _speed = 0;
    bool _active = false;
};
