// Which way an enemy looks, for its picture and for what it does.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/IPoolable.h"

class IFacingProvider {
public:
    virtual ~IFacingProvider() = default;
    virtual bool IsFacingRight() const = 0;
};

class EnemyFacingState final : public Component, public IFacingProvider, public IPoolable {
public:
    bool IsFacingRight() const override { return _isFacingRight; }
    void SetFacingRight(bool facingRight);
    void SetFacingFromDirection(Vec2 direction);          // ignores a direction that is nearly vertical
    Event<bool> OnFacingChanged;                          // passes true for the right side

    bool startFacingRight = false;
    float facingFlipThreshold = 0.05f;                    // the enemy turns only for a direction that goes farther to the side than this

    void Awake() override { _isFacingRight = startFacingRight; }
    void OnEnable() override { OnFacingChanged(_isFacingRight); }
    void OnSpawn() override { SetFacingRight(startFacingRight); }   // a reused enemy may have looked after the player whom it missed
    void Describe(Fields& f);
private:
    bool _isFacingRight = false;
};
