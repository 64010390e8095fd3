// Implemented by the component that draws an enemy; called when the enemy does something.
#pragma once

class IEnemyVisualView {
public:
    virtual ~IEnemyVisualView() = default;
    virtual void SetMoving(bool moving) = 0;
    virtual void PlayShoot() = 0;
    virtual void PlayHit() = 0;
    virtual void PlayDeath() = 0;
};
