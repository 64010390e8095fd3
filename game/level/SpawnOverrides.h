// What a spawn point may change on the items it places. Each record only touches the items that it fits.
#pragma once
#include "engine/base/describe.h"

class GameObject;

struct SpikesSpawnOverrides {
    bool overrideSpikeCount = false;
    int spikeCount = 4;
    bool HasAnyOverride() const { return overrideSpikeCount; }
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};
