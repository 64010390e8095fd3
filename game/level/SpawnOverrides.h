// What a spawn point may change on the items it places. Each record only touches items that it fits.
#pragma once
#include "engine/base/describe.h"

class GameObject;

class ISpikeStrip {
public:
    virtual ~ISpikeStrip() = default;
    virtual void SetSpikeCount(int count) = 0;            // at least 1
};

struct SpikesSpawnOverrides {
    bool overrideSpikeCount = false;
    int spikeCount = 4;
    void ApplyTo(GameObject& instance) const;
    void Describe(Fields& f);
};
