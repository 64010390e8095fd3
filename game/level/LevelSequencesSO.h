// The segments of a level: how it starts, what its middle is drawn from, how it ends.
#pragma once
#include "game/level/SegmentSequenceSO.h"
#include "game/level/SharedSegmentPoolSO.h"

class LevelSequencesSO : public Asset {
public:
    std::vector<Ref<SegmentSequenceSO>> startupSequences, endingSequences;
    Ref<SharedSegmentPoolSO> sharedPool;

    static LevelSequencesSO* Current();                   // of the level that is being played, or nullptr
    Template* EmptySegmentPrefab() const;
    int TotalPoolWeight() const;
    int PoolCount() const;
    float GetSpawnChancePercent(int index) const;
    void Describe(Fields& f);
};
