// The base of every pooled object that is placed into a segment: obstacles, pickups, enemies, signs.
#pragma once
#include "engine/scene/component.h"

class LevelItemBase : public Component {
public:
    virtual void OnSpawn() {}                             // taken from the pool and placed
    virtual void OnDespawn() {}                           // the pool tells it to an IPoolable only
    virtual void ResetState() {}                          // before a reuse, ahead of OnSpawn
    virtual bool IsWanted() const { return true; }        // asked of the template: no, and another option of its spawn point takes its place
};
