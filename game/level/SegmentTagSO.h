// Names a kind of segment: the rules of what may stand next to what, and the rhythm of hard and easy ones, go by it.
#pragma once
#include "engine/scene/assets.h"

class Sprite;

class SegmentTagSO : public Asset {
public:
    int difficultyTier = 1;                               // 0: a breather; the pool's hardTierThreshold or more: hard
    // For whoever makes levels.
    std::string description;
    Color gizmoColor;
    Ref<Sprite> icon;

    bool IsBreather() const { return difficultyTier == 0; }
    void Describe(Fields& f);
};
