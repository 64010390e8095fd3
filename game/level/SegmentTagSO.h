// Names a kind of segment. Used by the rules for which segments may follow each other, and by the rhythm of hard and easy ones.
#pragma once
#include "engine/scene/assets.h"

class Sprite;

class SegmentTagSO : public Asset {
public:
    int difficultyTier = 1;                               // 0: a breather; the pool's hardTierThreshold or more: hard
    // For authoring only.
    std::string description;
    Color gizmoColor;
    Ref<Sprite> icon;

    bool IsBreather() const { return difficultyTier == 0; }
    void Describe(Fields& f);
};
