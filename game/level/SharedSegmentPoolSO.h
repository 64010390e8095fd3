// The weighted segments that the middle of a level is drawn from, and the rhythm in which they come.
#pragma once
#include "engine/scene/assets.h"

class SegmentSequenceSO;

class SharedSegmentPoolSO : public Asset {
public:
    struct PoolEntry {
        Ref<Asset> item;                                  // a segment template or a SegmentSequenceSO
        int weight = 1;
        void Describe(Fields& f);
    };

    std::vector<PoolEntry> weightedPool;
    Ref<Template> emptySegmentPrefab;                     // fills in when nothing else fits, and follows the ending
    int maxConsecutiveHard = 3;                           // hard segments in a row that force a breather; 0: no limit
    int breatherInterval = 5;                             // segments without a breather that force one; 0: no limit
    int hardTierThreshold = 2;                            // tag tier from which a segment counts as hard
    bool ignoreDifficultyForForcedBreathers = true;

    int TotalWeight() const;                              // as entered
    float GetSpawnChancePercent(const PoolEntry& entry) const;
    void AddToPool(Template* segmentPrefab, int weight);
    void AddToPool(SegmentSequenceSO* sequence, int weight);
    void Describe(Fields& f);
};
