#include "game/level/LevelSequencesSO.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"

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

ASSET(LevelSequencesSO)
void LevelSequencesSO::Describe(Fields& f) { FIELDS(startupSequences, endingSequences, sharedPool); }
