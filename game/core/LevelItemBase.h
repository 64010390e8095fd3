// The base of every pooled object that is placed into a segment: obstacles, pickups, enemies, signs.
#pragma once
#include "engine/scene/component.h"

class LevelItemBase : public Component {
public:
    virtual void OnSpawn() {}                             // called when it was taken from the pool and placed
    virtual void OnDespawn() {}                           // only called if the class is an IPoolable
    virtual void ResetState() {}                          // called before OnSpawn
    virtual bool IsWanted() const { return true; }        // called on the template. If false, the spawn point picks another option
};
