// The base of everything that gets in the player's way. Whatever touches one of its colliders, on it or below it, is
// handed to it; what the player's touch means is up to the derived classes.
#pragma once
#include "game/core/LevelItemBase.h"

class IPlayerController;

class ObstacleBase : public LevelItemBase {
public:
    // Makes every collider a trigger that reports here. One added later reports nothing.
    void ConfigureColliders();
    void HandleTriggerEnter2D(Collider& collider);
    void Awake() override { ConfigureColliders(); }

protected:
    virtual bool CanProcessTrigger(Collider&) const { return true; }
    virtual void OnPlayerHit(GameObject* player) = 0;
    static IPlayerController* ControllerOf(GameObject* player);   // or nullptr
};

// Sits beside each collider of an obstacle and hands its contacts on.
class ObstacleTriggerRelay final : public Component {
public:
    Ref<ObstacleBase> owner;                              // the nearest one above, unless it is set
    void Initialize(ObstacleBase* obstacle) { owner = obstacle; }
    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
};
