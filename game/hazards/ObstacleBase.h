// The base of all obstacles. It gets the contacts of all its colliders, also those of its children; derived classes decide what a
// contact with the player does.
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
    static IPlayerController* ControllerOf(GameObject* player);   // may be nullptr
};

// Sits on each object that has a collider of the obstacle, and passes the contacts on.
class ObstacleTriggerRelay final : public Component {
public:
    Ref<ObstacleBase> owner;                              // default: the nearest one on this object or its parents
    void Initialize(ObstacleBase* obstacle) { owner = obstacle; }
    void Awake() override;
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
};
