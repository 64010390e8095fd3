// Draws a strip of spikes of any length, and fits the collider to it.
#pragma once
#include "engine/draw/sprite.h"
#include "game/core/IPoolable.h"
#include "game/level/SpawnOverrides.h"

class BoxCollider;

class ScalableSpikes final : public Component, public IPoolable, public ISpikeStrip {
public:
    void SetSpikeCount(int count) override;
    Rect GetBoundsForSpikeCount(int count) const;         // the collider of a strip of this length, relative to the object

    int spikeCount = 4;
    std::vector<Ref<Sprite>> spikeVariants;               // used in turn; the first one gives the size
    Ref<BoxCollider> boxCollider;                         // none: the one on this object
    Vec3 containerOffset{0, 0.5f};
    SortingLayer sortingLayer;
    int sortingOrder = 0;

    void OnSpawn() override { Rebuild(); }                // the pool has reset the count
    void Awake() override;
    void Describe(Fields& f);
private:
    void Rebuild();
};
