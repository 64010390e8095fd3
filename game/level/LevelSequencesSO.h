// The segments of a level: its start, the pool for its middle, and its ending.
#pragma once
#include "game/core/SegmentSequenceSO.h"

// The weighted segments from which the middle of a level is chosen at random, and the rhythm of hard and easy ones.
class SharedSegmentPoolSO : public Asset {
public:
    struct PoolEntry {
        Ref<Asset> item;                                  // a segment template or a SegmentSequenceSO
        int weight = 1;
        bool once = false;                                // a segment that comes once at most in a run
        void Describe(Fields& f);
    };

    std::vector<PoolEntry> weightedPool;
    Ref<Template> emptySegmentPrefab;                     // used when nothing else fits, and after the ending
    int maxConsecutiveHard = 3;                           // hard segments in a row that force a breather; 0: no limit
    int breatherInterval = 5;                             // segments without a breather that force one; 0: no limit
    int hardTierThreshold = 2;                            // tag tier from which a segment counts as hard
    bool ignoreDifficultyForForcedBreathers = true;
    int repeatInterval = 0;                               // so many others come before a segment comes again, if enough fit
    int newInterval = 0;                                  // once others can come again, at most one in so many is new to the run

    std::vector<Template*> AllSegments() const;           // also those of the sequences
    int TotalWeight() const;                              // sum of the authored weights
    float GetSpawnChancePercent(const PoolEntry& entry) const;
    void AddToPool(Template* segmentPrefab, int weight);
    void AddToPool(SegmentSequenceSO* sequence, int weight);
    void Describe(Fields& f);
};

class LevelSequencesSO : public Asset {
public:
    std::vector<Ref<SegmentSequenceSO>> startupSequences, endingSequences;
    Ref<SharedSegmentPoolSO> sharedPool;
    Ref<SegmentSequenceSO> easySequence;                  // it is repeated from shortly before the level's target until the ending begins

    std::vector<Template*> AllSegments() const;           // the segments of its sequences and its pool
    static LevelSequencesSO* Current();                   // the sequences of the level that is being played, or nullptr
    Template* EmptySegmentPrefab() const;
    int TotalPoolWeight() const;
    int PoolCount() const;
    float GetSpawnChancePercent(int index) const;
    void Describe(Fields& f);
};
