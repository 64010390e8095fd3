#include "game/level/SharedSegmentPoolSO.h"
#include "game/level/SegmentSequenceSO.h"

int SharedSegmentPoolSO::TotalWeight() const {
    int total = 0;
    for (auto& entry : weightedPool) if (entry.item) total += entry.weight;
    return total;
}

float SharedSegmentPoolSO::GetSpawnChancePercent(const PoolEntry& entry) const {
    int total = TotalWeight();
    return entry.item && total > 0 ? float(entry.weight) / float(total) * 100 : 0;
}

void SharedSegmentPoolSO::AddToPool(Template* segmentPrefab, int weight) {
    if (segmentPrefab) weightedPool.push_back({segmentPrefab, std::max(1, weight)});
}
void SharedSegmentPoolSO::AddToPool(SegmentSequenceSO* sequence, int weight) {
    if (sequence) weightedPool.push_back({sequence, std::max(1, weight)});
}

ASSET(SharedSegmentPoolSO)
void SharedSegmentPoolSO::PoolEntry::Describe(Fields& f) { FIELDS(item, weight); }
void SharedSegmentPoolSO::Describe(Fields& f) {
    FIELDS(weightedPool, emptySegmentPrefab, maxConsecutiveHard, breatherInterval, hardTierThreshold, ignoreDifficultyForForcedBreathers);
}
