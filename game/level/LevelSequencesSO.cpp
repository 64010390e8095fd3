#include "game/level/LevelSequencesSO.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include <algorithm>
#include <iterator>

static void AddSegments(std::vector<Template*>& all, const SegmentSequenceSO* sequence) {
    if (sequence) for (auto& item : sequence->items) if (item.segmentPrefab) all.push_back(item.segmentPrefab.get());
}

std::vector<Template*> SharedSegmentPoolSO::AllSegments() const {
    std::vector<Template*> all;
    for (auto& entry : weightedPool) {
        if (auto* segment = dynamic_cast<Template*>(entry.item.get())) all.push_back(segment);
        AddSegments(all, dynamic_cast<SegmentSequenceSO*>(entry.item.get()));
    }
    return all;
}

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

std::vector<Template*> LevelSequencesSO::AllSegments() const {
    std::vector<Template*> all;
    for (auto& sequence : startupSequences) AddSegments(all, sequence.get());
    if (sharedPool) std::ranges::copy(sharedPool->AllSegments(), std::back_inserter(all));
    AddSegments(all, easySequence.get());
    for (auto& sequence : endingSequences) AddSegments(all, sequence.get());
    return all;
}

LevelSequencesSO* LevelSequencesSO::Current() {
    LevelConfigSO* level = LevelGenerator::Instance ? LevelGenerator::Instance->LevelConfig() : nullptr;
    return level ? level->sequences.get() : nullptr;
}

Template* LevelSequencesSO::EmptySegmentPrefab() const { return sharedPool ? sharedPool->emptySegmentPrefab.get() : nullptr; }
int LevelSequencesSO::TotalPoolWeight() const { return sharedPool ? sharedPool->TotalWeight() : 0; }
int LevelSequencesSO::PoolCount() const { return sharedPool ? int(sharedPool->weightedPool.size()) : 0; }
float LevelSequencesSO::GetSpawnChancePercent(int index) const {
    return index >= 0 && index < PoolCount() ? sharedPool->GetSpawnChancePercent(sharedPool->weightedPool[size_t(index)]) : 0;
}

ASSET(SharedSegmentPoolSO)
ASSET(LevelSequencesSO)
void SharedSegmentPoolSO::PoolEntry::Describe(Fields& f) { FIELDS(item, weight, once); }
void SharedSegmentPoolSO::Describe(Fields& f) {
    FIELDS(weightedPool, emptySegmentPrefab, maxConsecutiveHard, breatherInterval, hardTierThreshold, ignoreDifficultyForForcedBreathers, repeatInterval,
           newInterval);
}
void LevelSequencesSO::Describe(Fields& f) { FIELDS(startupSequences, endingSequences, sharedPool, easySequence); }
